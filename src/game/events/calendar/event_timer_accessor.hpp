#pragma once
#include <deque>
#include <map>

#include "flow/forward.hpp"
#include "foundation/calendar/event_timer_system.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "game/world_core/interfaces/rush_events_notifier.hpp"
#include "kernel/injection/factory.hpp"

namespace ladle::world::inline controllers {
class IEventTimerController;
}
namespace ladle::world::inline systems {
class QuorEventTimerFollowerSystem;
}

namespace ladle::world::inline accessors {

/// The calendar of weekly events. At each edge of a window it runs that window's graph, one graph at a time; the graph
/// asks which edge it was, and starts or ends the event. A world that is entered within a window gets its opening too.
///
/// Edges follow from comparing the clock with what runs, never from a timer alone. So it does not matter how long the
/// game was closed, how the clock was set, or which of two worlds has heard the timer.
class QuorEventTimerAccessor final : public zeph::EventTimerSystem,
                                     public IInitializable,
                                     public IDisposable,
                                     public IPersistentEventRealizer {
 public:
  INJECTED(QuorEventTimerAccessor,
           (zeph::EventTimerData timers, const zeph::EventTimerCheckers& checkers, zeph::FlowGraphLoader& graphLoader,
            zeph::FlowGraphManager& graphs, Factory<QuorEventTimerFollowerSystem, std::string> makeFollower,
            IEventTimerController& controller, IPersistentTimelineRealizationRegistry& registry,
            const PersistentUniverseStateData& state, const universe::IWorldManager& world,
            IRushEventsNotifier* notifier, zeph::IZephLogger& logger));

  void Initialize() override;
  void Dispose() override;
  bool RealizeEvent(const EventInfo& info) override;

  // For graphs
  /// Whether the event has an edge that no graph has read.
  bool HasState(WeeklyEventType type) const;
  /// Takes the oldest of those: true for an opening. Throws when there is none.
  bool GetEventsCurrentState(WeeklyEventType type);
  /// Runs its graph again in ten seconds, if the window is open then.
  void TryToTriggerEventAgain(WeeklyEventType type);

  bool IsOpen(WeeklyEventType type) const { return windows_.contains(type) && windows_.at(type).told == Told::Opening; }
  /// By the device's clock: when its window closes, while that is open. Throws for an event that the calendar lacks.
  Utc NextEdgeOf(WeeklyEventType type) const { return windows_.at(type).nextEdge; }
  /// The time to the event's next edge; calls back at once. Never for an event that the calendar does not have.
  Subscription RegisterToRemainingTime(WeeklyEventType type, TimelineEventSystem::TimelineTick callback);
  /// Calls back when a timer of an earlier calendar ends, and at once if one has.
  Subscription RegisterToSafeRemoveOldEvents(std::function<void()> callback);

 private:
  /// What this world's graphs have been told.
  enum class Told { Nothing, Opening, Closing, Closed };
  struct Window {
    const zeph::EventTimer* timer = nullptr;
    Owned<QuorEventTimerFollowerSystem> follower;
    std::deque<bool> unreadEdges{};
    Told told = Told::Nothing;
    Utc nextEdge{};
  };

  Task<> Watch(CancelToken token);
  void OnNextDateDecided(const std::string& identifier, Utc nextDate, bool isStartDate, zeph::CheckPurpose) override;
  bool HasRunToEnd(WeeklyEventType type, const Window& window) const;
  Task<> Close(WeeklyEventType type, CancelToken token);
  Task<> RunGraph(std::string address, CancelToken token);

  const Clock& clock_;
  zeph::FlowGraphLoader& graphLoader_;
  zeph::FlowGraphManager& graphs_;
  IEventTimerController& controller_;
  IPersistentTimelineRealizationRegistry& registry_;
  const PersistentUniverseStateData& state_;
  const universe::IWorldManager& world_;
  IRushEventsNotifier* notifier_;
  zeph::IZephLogger& logger_;

  std::map<WeeklyEventType, Window> windows_;
  Utc nextLook_ = Utc::min();
  Event<> shouldSafeRemoveOldEvent;
  bool oldEventCalledByTimeline = false, flowgraphWorking = false;
  CancelSource living_;
};

}  // namespace ladle::world::inline accessors
