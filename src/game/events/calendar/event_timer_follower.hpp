#pragma once
#include <optional>
#include <string>

#include "game/world_core/event_timer_key.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline systems {

/// Keeps one saved timer running to the next edge of a window, and counts it down for those who listen.
class QuorEventTimerFollowerSystem final {
 public:
  /// More than any journey changes a clock by, and less than any window needs to come again.
  static constexpr std::chrono::days SameWindow{3};

  INJECTED(QuorEventTimerFollowerSystem,
           (std::string identifier, IPersistentTimelineEventManager& timers,
            IPersistentTimelineEventManipulator& manipulator, const IPersistentEventSaver& savedTimers,
            TimelineEventSystem::ITimelineEventTrackerHandler& trackers, const Clock& clock));

  /// Starts that timer, or moves it if the clock or its zone has changed, and ends the one to the other edge.
  void NextDateDecided(Utc nextDate, bool isStartDate);
  void OnClosingTimerOver(Utc due) { lastClosing_ = due; }
  /// Whether the closing timer was started for the window that closes then, and not for the same one in another week.
  bool IsFollowing(Utc closing) const;

  /// Calls back at once.
  Subscription RegisterToOnRemainingTime(TimelineEventSystem::TimelineTick callback);

 private:
  std::string KeyOf(EventTimerEdge edge) const { return EventTimerKeyGenerator::Generate(eventIdentifier_, edge); }
  std::optional<Utc> DueTime(EventTimerEdge edge) const;
  /// Timers do not go back with the device's clock.
  Utc OnTheTimeline(Utc date) const { return date + (clock_.steadyUtc() - clock_.utc()); }
  void Track();

  std::string eventIdentifier_;
  IPersistentTimelineEventManager& timers_;
  IPersistentTimelineEventManipulator& manipulator_;
  const IPersistentEventSaver& savedTimers_;
  TimelineEventSystem::ITimelineEventTrackerHandler& trackers_;
  const Clock& clock_;

  EventTimerEdge lastEventTimerType_ = EventTimerEdge::Start;
  std::optional<Utc> lastClosing_;
  Event<Utc::duration> RemainingTimeChangedEvent;
  Subscription tracking_;
};

}  // namespace ladle::world::inline systems
