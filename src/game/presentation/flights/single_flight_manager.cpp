/*
 * Turns an amount of a currency into a number of flying pieces and hands them to that currency's
 * launcher. The overloads of QueueFlight differ in what they tell the launcher, but each launch
 * goes through With. That finds the record, releases what was held back, works out the count and
 * catches what the launch throws.
 */
#include "game/presentation/flights/single_flight_manager.hpp"

#include <algorithm>

#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/logging/logger.hpp"
#include "game/presentation/flights/flight_mono.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

FIELDS(SingleFlightMonoObject, currencyIdentifier, flightMono, minCount, maxCount)
FIELDS(SingleFlightManager, flightMonoObjects_)

void SingleFlightManager::QueueFlight(const std::string& currencyIdentifier, zeph::BigNum currencyValue,
                                      Rectangle* startTransform) {
  // Outside the decoration mode, or where there is none, the signal replaces the flight and With
  // is not reached. Inside it the start is dropped, so the call falls through to the launch
  // without ends.
  if (currencyIdentifier == currencies_->GetDefinedCurrency(DefinedCurrency::DecorationCurrency)) {
    const bool isDecorating = decorationMode_ && decorationMode_->Visibility();
    if (!isDecorating) return signals_->fire(DTAreaCalled{{currencyIdentifier, currencyValue}, startTransform});
    startTransform = nullptr;
  }
  if (startTransform) return QueueFlight(currencyIdentifier, currencyValue, FlightEnds{.start = startTransform});
  With(currencyIdentifier, currencyValue,
       [&](FlightMono& launcher, int count) { launcher.QueueFlight(count, currencyValue); });
}

void SingleFlightManager::QueueFlight(const std::string& currencyIdentifier, zeph::BigNum currencyValue,
                                      FlightEnds ends) {
  With(currencyIdentifier, currencyValue, [&](FlightMono& launcher, int count) {
    if (ends.end) launcher.Settings().endTransform.transform = ends.end;
    launcher.QueueFlight(count, ends, currencyValue);
  });
}

void SingleFlightManager::QueueFlight(const std::string& currencyIdentifier, const ImageView& rewardImage, int count,
                                      FlightEnds ends) {
  // The 1 only satisfies With. The count worked out from it is ignored, so the caller's own count
  // is not held between minCount and maxCount.
  With(currencyIdentifier, 1, [&](FlightMono& launcher, int) {
    launcher.Settings().elementPrefabSettings.spriteSettings.sprite = rewardImage.icon();
    launcher.QueueFlight(count, ends, 1);
  });
}

void SingleFlightManager::HoldBack(const std::string& currencyIdentifier, zeph::BigNum currencyValue) {
  if (economy_->IsCurrencyIdentifierValid(currencyIdentifier))
    economy_->Get(currencyIdentifier).HoldBack(currencyValue);
}

void SingleFlightManager::With(const std::string& currency, zeph::BigNum amount,
                               const std::function<void(FlightMono&, int count)>& launch) {
  auto record = std::ranges::find(flightMonoObjects_, currency, &SingleFlightMonoObject::currencyIdentifier);
  if (record == flightMonoObjects_.end()) return;
  // Comes before the launch, so that the amount is released even if the launch throws.
  HoldBack(currency, 0);
  try {
    // The upper limit is applied first, so minCount wins if the two ever cross. With 1 and 10, an
    // amount of 250 gives 10 pieces, 4 gives 4 and 0 gives 1.
    launch(*record->flightMono, std::max(std::min(amount.ToInt(), record->maxCount), record->minCount));
  } catch (const std::exception&) {
    logger_->E("{0} cannot fly", {currency}, std::current_exception());
  }
}

}  // namespace ladle::world::inline ui
