#pragma once
#include "foundation/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "kernel/event.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline persistent_timers {

class PersistentTimelineEventManager;

/// The timers that belong to no single world. They run once, however many worlds are loaded, in a timeline of the
/// container above them; the world that was loaded first sees to them.
struct UniversalTimers {
  INJECTED(UniversalTimers, (TimelineEventSystem::TimelineSystem & timeline)) : Timeline(timeline) {}

  /// Stops the timers of all worlds that do not go on while the game is put away, and lets them run again.
  void Pause();
  void Resume();

  TimelineEventSystem::TimelineSystem& Timeline;
  std::vector<PersistentTimelineEventManager*> Worlds;  // in the order in which they were loaded
};

/// Runs the timers of a world. A timer is saved before it begins, and leaves the save when all realizers have agreed.
/// One that ended while the game was closed is realised when the world begins.
class PersistentTimelineEventManager final : public IPersistentTimelineEventManager,
                                             public IPersistentTimelineRealizationRegistry,
                                             public IPersistentTimelineEventManipulator,
                                             public IInitializable,
                                             public IDisposable {
 public:
  INJECTED(PersistentTimelineEventManager, (const Clock& clock, zeph::IZephLogger& logger, IPersistentEventSaver& saver,
                                            TimelineEventSystem::TimelineSystem& timeline, UniversalTimers& universal));

  void RegisterPersistentEvent(const std::string& identifier, Utc::duration timeToUnlock, const std::string& progId,
                               const std::string& eventName, StopPurposes timerStopPurposes = {},
                               bool isUniversal = false) override;
  void RegisterPersistentEvent(const std::string& identifier, Utc invokeTime, const std::string& progId,
                               const std::string& eventName, StopPurposes timerStopPurposes = {},
                               bool isUniversal = false) override;

  void RegisterListener(IPersistentEventRealizer& realizer) override;
  void UnregisterListener(IPersistentEventRealizer& realizer) override;
  bool Initialized() const override { return isInitialized_; }

  bool IsPersistentEventRunning(const std::string& identifier) const override;
  void ReducePersistentEventTime(const std::string& identifier, Utc::duration amount) override;
  void IncreasePersistentEventTime(const std::string& identifier, Utc::duration amount) override;
  void StopTimeline(TimelineEventSystem::TimerStopPurpose purpose) override;
  void ResumeTimeline(TimelineEventSystem::TimerStopPurpose purpose) override;

  void Initialize() override;
  void Dispose() override;

 private:
  void Restore(EventInfo info);
  void Start(const EventInfo& info);
  bool Complete(const EventInfo& info);
  TimelineEventSystem::TimelineSystem& TimelineOf(const std::string& identifier) const;
  /// Those whose timers stop and go on when this world says so.
  std::vector<TimelineEventSystem::TimelineSystem*> OwnTimelines() const;

  const Clock& clock_;
  zeph::IZephLogger& logger_;
  IPersistentEventSaver& saver_;
  TimelineEventSystem::TimelineSystem& timeline_;
  UniversalTimers& universal_;
  std::vector<IPersistentEventRealizer*> persistentEventRealizers_;
  bool isInitialized_ = false;
};

}  // namespace ladle::world::inline persistent_timers
