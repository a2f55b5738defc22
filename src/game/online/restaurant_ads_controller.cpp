#include "game/online/restaurant_ads_controller.hpp"

#include <stdexcept>

#include "game/data/persistent_universe_state_data.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "kernel/signals.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::world {

RestaurantAdsController::RestaurantAdsController(PersistentUniverseStateData& universeState,
                                                 zeph::IAdDataGetter& advertisements, const Clock& clock,
                                                 SignalBus& signals)
    : state_(universeState), clock_(clock), signals_(signals) {
  auto& ads = state_.persistentAdsData;
  bool wasToday = false;
  try {
    wasToday = WasToday(ads.timeStamp.DateTime());
  } catch (const std::invalid_argument&) {  // a stamp that is no date was of another day
  }
  if (!wasToday) ads = {0, clock_.utc()};
  advertisements.SetRewardedVideoWatchedCount(ads.amount);
  listening_ = advertisements.RegisterToIncrement([this] { IncrementCount(); });
}

bool RestaurantAdsController::WasToday(Utc moment) const {
  auto day = [this](Utc at) { return std::chrono::floor<std::chrono::days>(at + clock_.zone()); };
  return day(moment) == day(clock_.utc());
}

int RestaurantAdsController::GetWatchedRewardedAdCount() const {
  return state_.persistentAdsData.amount;
}
void RestaurantAdsController::IncrementCount() {
  auto& ads = state_.persistentAdsData;
  ++ads.amount;
  ads.timeStamp = clock_.utc();
  signals_.fire(RewardedAdWatchedEvent());
}

}  // namespace ladle::world
