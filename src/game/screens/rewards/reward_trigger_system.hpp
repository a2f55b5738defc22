#pragma once
#include <string>

#include "foundation/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/reward_system.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {
class WorldUnlockAccessor;
}

namespace ladle::world::inline systems {

/// Gives the rewards of levels and tutorials, and opens the next world when enough missions are done.
class RewardTriggerSystem final : public IInitializable, public IDisposable, public Lifetime {
 public:
  INJECTED(RewardTriggerSystem, (WorldUnlockAccessor & worlds, SignalBus& signals, IRewardSystem& rewardSystem,
                                 RewardAccessor& rewards, IUICanvasManager& canvases, const CanvasUIsAccessor& screens,
                                 const ITutorialManager* tutorials, const Clock& clock, zeph::IZephLogger& logger));

  /// Catches up on a world that was earned just before the game ended.
  void Initialize() override;
  void Dispose() override;

 private:
  void OnLevelUp(int level);
  void OnTutorialComplete(const std::string& tutorial);
  void Give(const Reward& reward, RewardType type, int level);
  void OnLastMissionComplete();
  Task<> RequestNewWorldPopup();

  WorldUnlockAccessor& worlds_;
  SignalBus& signals_;
  IRewardSystem& rewardSystem_;
  RewardAccessor& rewards_;
  IUICanvasManager& canvases_;
  const CanvasUIsAccessor& screens_;
  const ITutorialManager* tutorials_;
  const Clock& clock_;
  zeph::IZephLogger& logger_;
  Subscriptions listening_;
  CancelSource running_;
};

}  // namespace ladle::world::inline systems
