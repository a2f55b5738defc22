/*
 * Picks one set of event timers and binds the calendar's controller, follower factory and accessor
 * around it. The constructor notes the wanted name and whether the calendar is off; Install then
 * hands the chosen set to the accessor.
 */
#include <ranges>

#include "engine/scene/scene_installer.hpp"
#include "flow/trigger_system/flow_graph_loader.hpp"
#include "flow/trigger_system/flow_graph_manager.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/session_info.hpp"
#include "game/data/universe_data.hpp"
#include "game/events/calendar/event_timer_accessor.hpp"
#include "game/events/calendar/event_timer_controller.hpp"
#include "game/events/calendar/event_timer_follower.hpp"
#include "game/world_core/access_rules.hpp"
#include "game/world_core/interfaces/world_manager.hpp"

namespace ladle::world::inline installers {

/// Chooses the calendar that the player has had so far, else the one that the universe's data names, else the first.
class CalendarInstaller final : public SceneInstaller {
 public:
  INJECT(CalendarInstaller,
         (const UniverseData& universe, const PersistentUniverseStateData& state, const SessionInfo& session)) {
    const std::string& kept = state.persistentEventTimerData;
    wanted_ = kept.empty() ? universe.eventTimerAbData.eventTimerData : kept;
    isOff_ = session.DisableCalendar;
  }

  // The choice is made here and not in the constructor, so timerSets_ has to be filled before this
  // call.
  void Install(Container& container) override {
    BindController<EventTimerController>(container).as<IEventTimerController>();
    container.bindFactory<QuorEventTimerFollowerSystem>();
    // Before the saved timers run again, which is at -1.
    BindAccessor<QuorEventTimerAccessor>(container).given(Chosen()).andInterfaces().atStart().order(-2);
  }

 private:
  DESCRIBED(CalendarInstaller);
  zeph::EventTimerData Chosen() const {
    // An empty set gives the accessor no windows, and without windows it does not start its watch.
    if (isOff_ || timerSets_.empty()) return {};
    // Goes from the back, so of two sets with the same name the later one wins. An unknown name
    // falls through to the first set.
    for (const zeph::EventTimerData& set : timerSets_ | std::views::reverse)
      if (set.name == wanted_) return set;
    return timerSets_.front();
  }

  std::vector<zeph::EventTimerData> timerSets_;
  std::string wanted_;
  bool isOff_ = false;
};

FIELDS(CalendarInstaller, timerSets_)

}  // namespace ladle::world::inline installers
