/*
 * Binds the push tag systems of a world, each created at its start. Those that implement
 * interfaces are bound to them too; the other two are plain classes.
 */
#include "engine/scene/scene_installer.hpp"
#include "game/online/push/tags/event_notifiers.hpp"
#include "game/online/push/tags/push_pause_system.hpp"
#include "game/online/push/tags/unlock_notifiers.hpp"

namespace ladle::world::inline installers {

class PushTagsInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bind<QuorPushSystem>().atStart();
    container.bind<PushUnlockableNotifierSystem>().andInterfaces().atStart();
    container.bind<PushEventWorldsNotifierSystem>().andInterfaces().atStart();
    container.bind<PushRushEventsNotifierSystem>().andInterfaces().atStart();
    container.bind<PushUnlockNotifierSystem>().andInterfaces().atStart();
    // All its work is a subscription made in its constructor, so it must exist from the start.
    container.bind<PushPauseSystem>().atStart();
  }

 private:
  DESCRIBED(PushTagsInstaller);
};

FIELDS(PushTagsInstaller)

}  // namespace ladle::world::inline installers
