#pragma once
#include "game/data/forward.hpp"

namespace ladle::world::inline controllers {

/// Keeps the rewards that the player is still to be shown.
class IRewardController {
 public:
  virtual ~IRewardController() = default;
  /// Answers the number under which it is kept: another one, if its own is taken. That of a level comes with its popup.
  virtual int AddReward(Reward reward, int level = 0) = 0;
  virtual void RemoveReward(const Reward& reward) = 0;
  virtual void RemoveReward(int rewardId) = 0;
  /// Pays it, wherever it is from.
  virtual void ApplyReward(const Reward& reward) = 0;
  virtual void SetLastClaimableLevel(int level) = 0;
};

}  // namespace ladle::world::inline controllers
