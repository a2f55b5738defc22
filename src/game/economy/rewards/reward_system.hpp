/*
 * Declares the reward service that other systems reach through IRewardSystem.
 */
#pragma once
#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/reward_system.hpp"
#include "kernel/forward.hpp"
#include "kernel/injected.hpp"

namespace ladle::world::inline systems {

class RewardSystem final : public IRewardSystem, public IInitializable, public Lifetime {
 public:
  INJECTED(RewardSystem,
           (const PersistentUniverseStateData& universeState, IRewardController& controller, SignalBus& signals));

  /// Pays what earlier sessions have left.
  void Initialize() override;
  // Takes the reward by non-const reference since it writes the new id into it; pass that same
  // object to ApplyReward afterwards.
  void RecogniseReward(Reward& reward) override;
  void ApplyReward(const Reward& reward) override;
  Task<> RewardSequence(RewardWrapper rewardWrapper) override;

 private:
  // Read-only here: pending rewards are added and removed through controller_.
  const PersistentUniverseStateData& universeState_;
  IRewardController& controller_;
  SignalBus& signals_;
};

}  // namespace ladle::world::inline systems
