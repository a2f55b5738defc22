#pragma once
#include "data/reward.hpp"

/// Signals that all worlds share.
namespace ladle::universe {

struct RewardAppliedEvent {
  ladle::Reward Reward;
  DESCRIBED(RewardAppliedEvent);
};

}  // namespace ladle::universe
