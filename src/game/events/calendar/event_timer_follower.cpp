#include "game/events/calendar/event_timer_follower.hpp"

namespace ladle::world::inline systems {

using namespace std::chrono_literals;
using enum EventTimerEdge;

QuorEventTimerFollowerSystem::QuorEventTimerFollowerSystem(std::string identifier,
                                                           IPersistentTimelineEventManager& timers,
                                                           IPersistentTimelineEventManipulator& manipulator,
                                                           const IPersistentEventSaver& savedTimers,
                                                           TimelineEventSystem::ITimelineEventTrackerHandler& trackers,
                                                           const Clock& clock)
    : eventIdentifier_(std::move(identifier)),
      timers_(timers),
      manipulator_(manipulator),
      savedTimers_(savedTimers),
      trackers_(trackers),
      clock_(clock) {}

void QuorEventTimerFollowerSystem::NextDateDecided(Utc nextDate, bool isStartDate) {
  const EventTimerEdge edge = isStartDate ? Start : End, other = isStartDate ? End : Start;
  if (auto stale = DueTime(other)) manipulator_.ReducePersistentEventTime(KeyOf(other), *stale - clock_.steadyUtc());
  lastClosing_.reset();

  const Utc wanted = OnTheTimeline(nextDate);
  const std::optional<Utc> due = DueTime(edge);
  if (due && std::chrono::abs(*due - wanted) < 1s && edge == lastEventTimerType_) return;
  if (!due)
    timers_.RegisterPersistentEvent(KeyOf(edge), wanted, eventIdentifier_, "EventTimer", {}, true);
  else if (*due < wanted)
    manipulator_.IncreasePersistentEventTime(KeyOf(edge), wanted - *due);
  else
    manipulator_.ReducePersistentEventTime(KeyOf(edge), *due - wanted);
  lastEventTimerType_ = edge;
  Track();
}

bool QuorEventTimerFollowerSystem::IsFollowing(Utc closing) const {
  std::optional<Utc> due = DueTime(End);
  if (!due) due = lastClosing_;
  return due && std::chrono::abs(*due - OnTheTimeline(closing)) < SameWindow;
}

std::optional<Utc> QuorEventTimerFollowerSystem::DueTime(EventTimerEdge edge) const {
  const std::string key = KeyOf(edge);
  if (!manipulator_.IsPersistentEventRunning(key)) return {};
  for (const EventInfo& timer : savedTimers_.GetSavedTimers())
    if (timer.Identifier == key) return timer.InvocationTime;
  return {};
}

Subscription QuorEventTimerFollowerSystem::RegisterToOnRemainingTime(TimelineEventSystem::TimelineTick callback) {
  Subscription listening = RemainingTimeChangedEvent.add(std::move(callback));
  Track();
  return listening;
}

void QuorEventTimerFollowerSystem::Track() {
  tracking_.end();
  if (RemainingTimeChangedEvent.isEmpty()) return;
  tracking_ = trackers_.GetTracker(KeyOf(lastEventTimerType_))->BindToRemainingTime([this](Utc::duration left) {
    RemainingTimeChangedEvent(left);
  });
}

}  // namespace ladle::world::inline systems
