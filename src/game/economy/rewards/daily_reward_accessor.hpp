#pragma once
#include <string>
#include <vector>

#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/clock.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

inline namespace accessors {

/// The rewards for coming back each day.
class DailyRewardAccessor final {
 public:
  INJECTED(DailyRewardAccessor, (IDailyRewardController & controller, const Clock& clock))
      : controller_(controller), clock_(clock) {}

  std::vector<DailyLoginReward> GetSevenDailyRewards() const;
  int GetDailyRewardClaimedCount() const;
  /// On the calendar, and a day ahead at most: a later one, from a clock that was wrong, is mended in the save now.
  Utc GetNextClaimTime();
  Local GetClaimTime() const;
  void IncreaseClaimedRewardAmount(Utc nextTime);

 private:
  IDailyRewardController& controller_;
  const Clock& clock_;
};

}  // namespace accessors

}  // namespace ladle::world
