#include "engine/scene/scene_installer.hpp"
#include "game/events/world/event_world_bundle_ensurer_system.hpp"
#include "game/events/world/event_world_ui_manager_system.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline installers {

/// What fetches an event world, and what opens its screens unasked.
class EventWorldScreensInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bind<EventWorldBundleEnsurerSystem>().andInterfaces().atStart();
    container.bind<EventWorldUIManagerSystem>().asInterfaces().atStart();
  }

 private:
  DESCRIBED(EventWorldScreensInstaller);
};

FIELDS(EventWorldScreensInstaller)

}  // namespace ladle::world::inline installers
