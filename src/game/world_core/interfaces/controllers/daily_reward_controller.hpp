#pragma once
#include <vector>

#include "game/data/forward.hpp"
#include "kernel/clock.hpp"

namespace ladle::world::inline controllers {

/// Counts the rewards for coming back each day.
class IDailyRewardController {
 public:
  virtual ~IDailyRewardController() = default;
  virtual void IncreaseClaimedRewardAmount() = 0;
  /// Only its time of day counts.
  virtual Local GetClaimTime() const = 0;
  virtual Utc GetNextClaimTime() const = 0;
  virtual void SetNextClaimTime(Utc nextTime) = 0;
  virtual int GetDailyRewardClaimedCount() const = 0;
  /// Those of the present week.
  virtual std::vector<DailyLoginReward> GetSevenDailyRewards() const = 0;
};

}  // namespace ladle::world::inline controllers
