#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "foundation/numbers/big_num.hpp"
#include "game/presentation/flights/flight_request.hpp"
#include "game/presentation/flights/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/forward.hpp"

namespace ladle::world::inline ui {

/// A currency's launcher, and how few and how many pieces show an amount of it.
struct SingleFlightMonoObject {
  std::string currencyIdentifier;
  Ref<FlightMono> flightMono;
  int minCount = 1, maxCount = 10;
  DESCRIBED(SingleFlightMonoObject);
};

/// Sends what the player has earned flying to the head-up display. Pay first: a flight only shows. One that fails is
/// logged and troubles nobody; a currency without a launcher does not fly.
///
/// A screen has one as a child that extends screens/parts/flights.json; all others ask the container for the world's.
class SingleFlightManager final : public Component {
 public:
  /// From the middle of the screen unless a start is given. Decoration money has a counter only in the decoration mode,
  /// where it always comes from the middle; otherwise it is left to those who hear DTAreaCalled.
  void QueueFlight(const std::string& currencyIdentifier, zeph::BigNum currencyValue,
                   Rectangle* startTransform = nullptr);
  void QueueFlight(const std::string& currencyIdentifier, zeph::BigNum currencyValue, FlightEnds ends);
  /// One thing that was won, as so many pieces with this picture, if its launcher uses a given sprite.
  void QueueFlight(const std::string& currencyIdentifier, const ImageView& rewardImage, int count, FlightEnds ends);
  /// For what is paid before the player takes it: counters do not show it until it flies. Call it with the amount
  /// when that is paid, and with zero when the player can take it no more.
  void HoldBack(const std::string& currencyIdentifier, zeph::BigNum currencyValue);

 private:
  DESCRIBED(SingleFlightManager);
  void With(const std::string& currency, zeph::BigNum amount,
            const std::function<void(FlightMono&, int count)>& launch);

  std::vector<SingleFlightMonoObject> flightMonoObjects_;

  EconomyContextAccessor* economy_ = nullptr;
  CurrencyDefinitionAccessor* currencies_ = nullptr;
  IDecorationMode* decorationMode_ = nullptr;
  SignalBus* signals_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  WANTS(SingleFlightManager, economy_, currencies_, maybe(decorationMode_), signals_, logger_);
};

}  // namespace ladle::world::inline ui
