#include "game/economy/rewards/daily_reward_controller.hpp"

#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/world_core/exceptions.hpp"
#include "kernel/text.hpp"

namespace ladle::world {

DailyRewardController::DailyRewardController(const UniverseData& universeData,
                                             PersistentUniverseStateData& universeState)
    : universeData_(universeData), universeState_(universeState) {}

void DailyRewardController::IncreaseClaimedRewardAmount() {
  ++universeState_.dailyRewardsClaimed;
}
int DailyRewardController::GetDailyRewardClaimedCount() const {
  return universeState_.dailyRewardsClaimed;
}

// The save's "last claimed" is when the next one is due

Utc DailyRewardController::GetNextClaimTime() const {
  return universeState_.lastRewardClaimed.DateTime();
}
void DailyRewardController::SetNextClaimTime(Utc nextTime) {
  universeState_.lastRewardClaimed = nextTime;
}

Local DailyRewardController::GetClaimTime() const {
  auto time = parseDate(universeData_.dailyLoginData.claimTime);
  if (!time) throw ControllerException(*this, "The daily rewards have no claim time");
  return Local(time->time_since_epoch());
}

Local DailyRewardController::NextClaimTimeAfter(Local now, Local claimTime) {
  using std::chrono::days, std::chrono::minutes, std::chrono::floor;
  Local today = floor<days>(now) + floor<minutes>(claimTime - floor<days>(claimTime));
  return now < today ? today : today + days(1);
}

std::vector<DailyLoginReward> DailyRewardController::GetSevenDailyRewards() const {
  auto& rewards = universeData_.dailyLoginData.dailyRewards;
  std::size_t first = std::size_t(universeState_.dailyRewardsClaimed) % rewards.size() / 7 * 7;
  return {rewards.begin() + std::ptrdiff_t(first),
          rewards.begin() + std::ptrdiff_t(std::min(first + 7, rewards.size()))};
}

}  // namespace ladle::world
