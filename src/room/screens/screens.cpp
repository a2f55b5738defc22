/*
 * Binds an object to the game's start whose constructor opens the scene for the screens and makes
 * the display in it.
 */
#include "room/screens/screens.hpp"

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"

namespace ladle::room {
namespace {

class Opener {
 public:
  INJECTED(Opener, (Stage & stage, Prefabs& prefabs)) { prefabs.make("screens/hud.json", stage.open("Screens")); }
};

}  // namespace

void ScreensInstaller::Install(Container& container) {
  container.bind<Opener>().atStart();
}

}  // namespace ladle::room
