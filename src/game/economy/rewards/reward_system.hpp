#pragma once
#include "game/world_core/interfaces/reward_system.hpp"
#include "kernel/injected.hpp"

namespace ladle {
class SignalBus;
inline namespace data {
struct PersistentUniverseStateData;
}
}  // namespace ladle

namespace ladle::world {

inline namespace controllers {
class IRewardController;
}

inline namespace systems {

class RewardSystem final : public IRewardSystem, public IInitializable, public Lifetime {
 public:
  INJECTED(RewardSystem,
           (const PersistentUniverseStateData& universeState, IRewardController& controller, SignalBus& signals));

  /// Pays what earlier sessions have left.
  void Initialize() override;
  void RecogniseReward(const Reward& reward) override;
  void ApplyReward(const Reward& reward) override;
  Task<> RewardSequence(RewardWrapper rewardWrapper) override;

 private:
  const PersistentUniverseStateData& universeState_;
  IRewardController& controller_;
  SignalBus& signals_;
};

}  // namespace systems

}  // namespace ladle::world
