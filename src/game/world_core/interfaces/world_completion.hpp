#pragma once
#include "game/data/forward.hpp"

namespace ladle::world {

/// How far the player is with the missions that complete this world.
class IWorldCompletion {
 public:
  virtual ~IWorldCompletion() = default;
  virtual bool IsAllMissionsCompleted() const = 0;
  virtual bool IsWorldCompleteRewardClaimed() const = 0;
  virtual Reward CurrentWorldCompleteReward() const = 0;
  /// Notes that reward as claimed; the caller pays it at once. False when it is not earned, or was claimed before.
  [[nodiscard]] virtual bool TakeWorldCompleteReward() = 0;
};

}  // namespace ladle::world
