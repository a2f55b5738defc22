#include "game/world_core/timelines/timeline_installers.hpp"

#include "game/world_core/timelines/event_timeline_system.hpp"
#include "game/world_core/timelines/event_tracker.hpp"
#include "game/world_core/timelines/persistent_timers.hpp"

namespace ladle::world {

void UniversalTimersInstaller::Install(Container& container) {
  container.bind<TimelineEventSystem::TimelineSystem>().andInterfaces();
  container.bind<UniversalTimers>();
}

namespace TimelineEventSystem {

FIELDS(TimelineEventSystemInstaller)

void TimelineEventSystemInstaller::Install(Container& container) {
  container.bind<TimelineSystem>().andInterfaces();
  container.bind<TimelineEventTrackerHandler>().asInterfaces();
}

}  // namespace TimelineEventSystem

FIELDS(PersistentTimelineEventSystemInstaller)

void PersistentTimelineEventSystemInstaller::Install(Container& container) {
  container.bind<PersistentTimelineEventManager>().asInterfaces().order(-1);
}

}  // namespace ladle::world
