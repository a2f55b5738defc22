/*
 * Keeps the daily count of rewarded ads in the saved state and mirrors its resets to the ad
 * service. The count is valid only together with its time stamp: once the stamp belongs to another
 * local day, both are replaced. This is checked at construction and then each second until Dispose
 * cancels the loop.
 */
#include "game/online/restaurant_ads_controller.hpp"

#include <stdexcept>

#include "game/data/persistent_universe_state_data.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::world {

RestaurantAdsController::RestaurantAdsController(PersistentUniverseStateData& universeState,
                                                 zeph::IAdDataGetter& advertisements, const Clock& clock,
                                                 SignalBus& signals)
    : state_(universeState), advertisements_(advertisements), clock_(clock), signals_(signals) {
  // Must come first, or yesterday's count would be passed to the ad service below.
  LookAtTheClock();
  advertisements.SetRewardedVideoWatchedCount(GetWatchedRewardedAdCount());
  listening_ = advertisements.RegisterToIncrement([this] { IncrementCount(); });
}

void RestaurantAdsController::Initialize() {
  Count(counting_.token()).forget();
}

Task<> RestaurantAdsController::Count(CancelToken token) {
  while (co_await seconds(1, TimeKind::Real, token).quietly()) LookAtTheClock();
}

void RestaurantAdsController::LookAtTheClock() {
  if (IsOfToday()) return;
  // The new stamp matters as much as the zero: with the old one, each further check would reset
  // the count again.
  state_.persistentAdsData = {0, clock_.utc()};
  advertisements_.SetRewardedVideoWatchedCount(0);
}

bool RestaurantAdsController::IsOfToday() const {
  // Days are the player's: in a zone of +2 hours, 21:50 and 22:10 UTC fall on different days.
  auto day = [this](Utc at) { return std::chrono::floor<std::chrono::days>(at + clock_.zone()); };
  try {
    return day(state_.persistentAdsData.timeStamp.DateTime()) == day(clock_.utc());
  } catch (const std::invalid_argument&) {  // a stamp that is no date was of another day
    return false;
  }
}

int RestaurantAdsController::GetWatchedRewardedAdCount() const {
  return state_.persistentAdsData.amount;
}
void RestaurantAdsController::IncrementCount() {
  auto& ads = state_.persistentAdsData;
  ++ads.amount;
  ads.timeStamp = clock_.utc();
  // Fired last, so listeners already read the new count.
  signals_.fire(RewardedAdWatchedEvent());
}

}  // namespace ladle::world
