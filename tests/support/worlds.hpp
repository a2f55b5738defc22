#pragma once
#include <string>
#include <vector>

#include "game/universe/world_manager.hpp"
#include "support/popups.hpp"

namespace ladle {

/// The game's own, as its content has them.
struct OwnWorlds {
  OwnWorlds();
  std::vector<std::string> ordinary;  // in the order in which they are played
  std::vector<std::string> ofEvents;
  /// All but the first.
  std::vector<std::string> later;
};

inline void EnterWorld(RunningGame& game, const std::string& world) {
  game.Do("console switch-world " + world);
  game.Do("run 8");
  game.Get<world::IUICanvasManager>().CloseAllCanvases(true);
}

/// Comes back at once to the world that is open, even if it is an event's, in which the game never starts.
inline void RestartInSameWorld(RunningGame& game) {
  const std::string world = game.driver().world().WorldIdentifier();
  RestartUngreeted(game, 0);
  if (game.driver().world().WorldIdentifier() != world) EnterWorld(game, world);
}

}  // namespace ladle
