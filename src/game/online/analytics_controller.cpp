#include "game/online/analytics_controller.hpp"

#include "game/data/persistent_universe_state_data.hpp"

namespace ladle::world {

AnalyticsController::AnalyticsController(PersistentUniverseStateData& universeState) : state_(universeState) {}

bool AnalyticsController::AppOpenedBefore() const {
  return state_.appOpenedBefore;
}
void AnalyticsController::SetAppOpenedBefore(bool value) {
  state_.appOpenedBefore = value;
}
bool AnalyticsController::FollowUsRewardClaimed() const {
  return state_.followUsRewardClaimed;
}
void AnalyticsController::SetFollowUsRewardClaimed(bool value) {
  state_.followUsRewardClaimed = value;
}

}  // namespace ladle::world
