/*
 * Binds an object to the game's start whose constructor does all the work: it opens the scene,
 * fills it and scans the ground.
 */
#include "room/room.hpp"

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "engine/world/path_walker.hpp"
#include "room/screens/screens.hpp"

namespace ladle::room {
namespace {

/// Opens the restaurant when the game starts.
class Opener {
 public:
  INJECTED(Opener, (Stage & stage, Prefabs& prefabs)) {
    Scene& scene = stage.open("Room");
    prefabs.make("prefabs/room.json", scene);
    // Comes last, so that the room's objects are in the scene by then.
    scene.part<Ground>().grid().scan();
  }
};

}  // namespace

void Installer::Install(Container& container) {
  container.install<ScreensInstaller>();
  container.bind<Opener>().atStart();
}

}  // namespace ladle::room
