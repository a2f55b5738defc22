#pragma once
#include "foundation/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/reward_system.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline systems {

/// A reward that is recognised is pending in the save until the very call that pays it, so it is paid once whenever
/// the game ends, and by the restaurant in which it was won. Sequences take turns in the queue of the canvas manager.
class RewardSystem final : public IRewardSystem, public IInitializable, public IDisposable, public Lifetime {
 public:
  INJECTED(RewardSystem,
           (IRewardController & controller, SignalBus& signals, RewardAccessor& rewards, IUICanvasManager& canvases,
            const CanvasUIsAccessor& screens, const ITutorialManager* tutorials, const universe::IWorldManager& world,
            zeph::IZephLogger& logger));

  /// Pays what earlier visits have left, a level's reward with its popup.
  void Initialize() override;
  /// What waits for its turn stays pending.
  void Dispose() override { running_.cancel(); }

  void RecogniseReward(Reward& reward) override;
  void ApplyReward(const Reward& reward) override;
  Task<> RewardSequence(RewardWrapper rewardWrapper) override;
  Task<> RecognizedRewardSequence(RewardWrapper rewardWrapper) override;
  void PauseSequences() override { CountPauses(1); }
  void EnableSequences() override { CountPauses(-1); }

 private:
  Task<> ActualRewardSequence(CancelToken token, RewardWrapper rewardWrapper, bool wasPending);
  Task<> ShowLevelReward(CancelToken token, RewardWrapper rewardWrapper);
  void CountPauses(int change);

  IRewardController& controller_;
  SignalBus& signals_;
  RewardAccessor& rewards_;
  IUICanvasManager& canvases_;
  const CanvasUIsAccessor& screens_;
  const ITutorialManager* tutorials_;
  const universe::IWorldManager& world_;
  zeph::IZephLogger& logger_;
  CancelSource running_;
};

}  // namespace ladle::world::inline systems
