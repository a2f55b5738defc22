#pragma once
#include <string>

#include "game/universe/world_manager.hpp"
#include "support/popups.hpp"

namespace ladle {

/// Comes back at once to the world that is open, even if it is an event's, in which the game never starts.
inline void RestartInSameWorld(RunningGame& game) {
  const std::string world = game.driver().world().WorldIdentifier();
  RestartUngreeted(game, 0);
  if (game.driver().world().WorldIdentifier() == world) return;
  game.Do("console switch-world " + world);
  game.Do("run 5");
  game.Get<world::IUICanvasManager>().CloseAllCanvases(true);
}

}  // namespace ladle
