#pragma once
#include "game/data/forward.hpp"
#include "game/world_core/interfaces/controllers/daily_reward_controller.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

class DailyRewardController final : public IDailyRewardController {
 public:
  INJECTED(DailyRewardController, (const UniverseData& universeData, PersistentUniverseStateData& universeState));

  void IncreaseClaimedRewardAmount() override;
  Local GetClaimTime() const override;
  Utc GetNextClaimTime() const override;
  void SetNextClaimTime(Utc nextTime) override;
  int GetDailyRewardClaimedCount() const override;
  std::vector<DailyLoginReward> GetSevenDailyRewards() const override;

  /// When the next reward can be claimed by who claims one now: at the claim time's hour and minute, today or tomorrow.
  static Local NextClaimTimeAfter(Local now, Local claimTime);

 private:
  const UniverseData& universeData_;
  PersistentUniverseStateData& universeState_;
};

}  // namespace ladle::world::inline controllers
