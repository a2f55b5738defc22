#pragma once
#include "game/data/reward.hpp"

/// Signals that all worlds share.
namespace ladle::universe {

/// The player has got it.
struct RewardAppliedEvent {
  ladle::Reward Reward;
  DESCRIBED(RewardAppliedEvent);
};

/// He has got one that was written down before.
struct RewardConsumedEvent {
  ladle::Reward Reward;
  DESCRIBED(RewardConsumedEvent);
};

}  // namespace ladle::universe
