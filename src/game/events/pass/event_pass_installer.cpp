#include "engine/scene/scene_installer.hpp"
#include "game/events/pass/event_pass_system.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world::inline installers {

class EventPassInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override { container.bind<QuorEventPassSystem>().asInterfaces().atStart(); }

 private:
  DESCRIBED(EventPassInstaller);
};

FIELDS(EventPassInstaller)

}  // namespace ladle::world::inline installers
