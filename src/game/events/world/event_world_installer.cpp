#include "engine/scene/scene_installer.hpp"
#include "game/events/world/event_world_activation_system.hpp"
#include "game/events/world/event_world_triggers.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/events/world/state/event_world_controllers.hpp"
#include "game/world_core/access_rules.hpp"

namespace ladle::world::inline installers {

/// The cycle of the event worlds, and what the save has of them. Their screens have an installer of their own.
class EventWorldInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    BindController<EventWorldController>(container).as<IEventWorldController>();
    BindController<EventWorldPassController>(container).as<IEventWorldPassController>();
    BindItemAccessors<EventWorldAccessor>(container);
    BindItemAccessors<QuorEventPassAccessor>(container);
    BindAccessor<QuorEventPassContextAccessor>(container);
    container.bindInstance<const EventWorldTriggerData>(eventWorldTriggerData_);
    // These two come before the saved timers run again, which is at -1.
    BindAccessor<EventWorldContextAccessor>(container).andInterfaces().order(-4);
    container.bind<EventWorldActivationSystem>().andInterfaces().atStart().order(-2);
    container.bind<EventWorldTriggerSystem>().asInterfaces().atStart();
  }

 private:
  EventWorldTriggerData eventWorldTriggerData_;
  DESCRIBED(EventWorldInstaller);
};

FIELDS(EventWorldInstaller, eventWorldTriggerData_)

}  // namespace ladle::world::inline installers
