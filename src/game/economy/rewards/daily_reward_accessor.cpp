#include "game/economy/rewards/daily_reward_accessor.hpp"

#include "game/data/universe_data.hpp"
#include "game/world_core/interfaces/controllers/daily_reward_controller.hpp"

namespace ladle::world {

std::vector<DailyLoginReward> DailyRewardAccessor::GetSevenDailyRewards() const {
  return controller_.GetSevenDailyRewards();
}
int DailyRewardAccessor::GetDailyRewardClaimedCount() const {
  return controller_.GetDailyRewardClaimedCount();
}
Utc DailyRewardAccessor::GetNextClaimTime() {
  // Whoever claimed with a clock that was ahead need not wait for that date. A day in autumn has 25 hours.
  const Utc latest = clock_.utc() + std::chrono::hours(25);
  if (latest < controller_.GetNextClaimTime()) controller_.SetNextClaimTime(latest);
  return controller_.GetNextClaimTime();
}
Local DailyRewardAccessor::GetClaimTime() const {
  return controller_.GetClaimTime();
}
void DailyRewardAccessor::IncreaseClaimedRewardAmount(Utc nextTime) {
  controller_.IncreaseClaimedRewardAmount();
  controller_.SetNextClaimTime(nextTime);
}

}  // namespace ladle::world
