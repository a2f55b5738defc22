#pragma once
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/reward_system.hpp"
#include "support/running_game.hpp"

/// For tests that tap the restaurant, which the popups that open by themselves would cover.
namespace ladle {

/// New levels are neither shown nor paid until the next start.
inline void HoldBackRewards(RunningGame& game) {
  game.Get<world::IRewardSystem>().PauseSequences();
}

/// Comes back, and closes what greets the player.
inline void RestartUngreeted(RunningGame& game, double secondsAway) {
  game.Restart(secondsAway);
  game.Do("run 0.1");
  game.Get<world::IUICanvasManager>().CloseAllCanvases(true);
}

}  // namespace ladle
