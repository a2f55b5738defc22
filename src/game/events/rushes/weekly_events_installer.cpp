/*
 * Binds what the weekly events need into a scene's container: two controllers, known to others by
 * their interfaces, and the accessors for runs, rushes, the weekly offer and the events as a
 * whole. The three rush accessors are marked to start with the scene, while the weekly offer has
 * its interfaces bound without that mark.
 */
#include "engine/scene/scene_installer.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/logging/logger.hpp"
#include "game/events/calendar/event_timer_accessor.hpp"
#include "game/events/rushes/rush_accessors.hpp"
#include "game/events/rushes/weekly_events_accessor.hpp"
#include "game/events/rushes/weekly_events_controllers.hpp"
#include "game/events/rushes/weekly_runs_accessor.hpp"
#include "game/presentation/panels/openable_ui_element.hpp"
#include "game/world_core/access_rules.hpp"

namespace ladle::world::inline installers {

class WeeklyEventsInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    BindController<WeeklyEventsController>(container).as<IWeeklyEventsController>();
    BindController<WeeklyRushEventsController>(container).as<IWeeklyRushEventsController>();
    BindAccessor<WeeklyRunsAccessor>(container);
    BindAccessor<RushAccessorServices>(container);
    BindAccessor<CustomerRushEventAccessor>(container).andInterfaces().atStart();
    BindAccessor<CutRushEventAccessor>(container).andInterfaces().atStart();
    BindAccessor<CookRushEventAccessor>(container).andInterfaces().atStart();
    BindAccessor<WeeklyOfferEventAccessor>(container).andInterfaces();
    BindAccessor<WeeklyEventsAccessor>(container);
  }

 private:
  DESCRIBED(WeeklyEventsInstaller);
};

// There is nothing to set on this installer, so the list after its name is empty.
FIELDS(WeeklyEventsInstaller)

}  // namespace ladle::world::inline installers
