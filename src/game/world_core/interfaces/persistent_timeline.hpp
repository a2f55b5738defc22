#pragma once
#include "game/world_core/interfaces/event_timeline.hpp"

/// Timers that go on while the game is closed. Each is kept in a save until somebody has carried out what it was for.
namespace ladle::world::inline persistent_timers {

struct EventInfo {
  Utc RequestTime, InvocationTime;
  std::string Identifier;     // one timer at a time has it: "bun@1"
  std::string ProgressionID;  // what it is for: "bun"
  std::string EventName;      // and of what kind that is: "Product"
  std::vector<TimelineEventSystem::TimerStopPurpose> StopPurposes{TimelineEventSystem::TimerStopPurpose::Nonstop};
  bool IsUniversal = false;  // belongs to no single world
};

class IPersistentTimelineEventManager {
 public:
  virtual ~IPersistentTimelineEventManager() = default;
  using StopPurposes = std::vector<TimelineEventSystem::TimerStopPurpose>;

  /// Without purposes nothing stops it.
  virtual void RegisterPersistentEvent(const std::string& identifier, Utc::duration timeToUnlock,
                                       const std::string& progId, const std::string& eventName,
                                       StopPurposes timerStopPurposes = {}, bool isUniversal = false) = 0;
  virtual void RegisterPersistentEvent(const std::string& identifier, Utc invokeTime, const std::string& progId,
                                       const std::string& eventName, StopPurposes timerStopPurposes = {},
                                       bool isUniversal = false) = 0;
};

/// Carries out what timers were for.
class IPersistentEventRealizer {
 public:
  virtual ~IPersistentEventRealizer() = default;
  /// Asked for every timer that ends. False means: not now. Then nobody else is asked either, and the timer ends again
  /// when its world is loaded the next time.
  virtual bool RealizeEvent(const EventInfo& info) = 0;
};

class IPersistentTimelineRealizationRegistry {
 public:
  virtual ~IPersistentTimelineRealizationRegistry() = default;
  virtual void RegisterListener(IPersistentEventRealizer& realizer) = 0;
  virtual void UnregisterListener(IPersistentEventRealizer& realizer) = 0;
  /// The timers of the save run again. Those that ended while the game was closed have been realised by who was
  /// registered before that.
  virtual bool Initialized() const = 0;
};

class IPersistentTimelineEventManipulator {
 public:
  virtual ~IPersistentTimelineEventManipulator() = default;
  /// Until it is realised. Stopped ones count.
  virtual bool IsPersistentEventRunning(const std::string& identifier) const = 0;
  // These throw when no such timer runs.
  virtual void ReducePersistentEventTime(const std::string& identifier, Utc::duration amount) = 0;
  virtual void IncreasePersistentEventTime(const std::string& identifier, Utc::duration amount) = 0;

  virtual void StopTimeline(TimelineEventSystem::TimerStopPurpose purpose) = 0;
  virtual void ResumeTimeline(TimelineEventSystem::TimerStopPurpose purpose) = 0;
};

/// Where the timers are kept.
class IPersistentEventSaver {
 public:
  virtual ~IPersistentEventSaver() = default;
  virtual void AddToPersistentData(const EventInfo& info) = 0;
  virtual void RemoveFromPersistentData(const std::string& identifier, bool isUniversal) = 0;
  virtual std::vector<EventInfo> GetSavedTimers() const = 0;
  virtual void ReduceEventTime(const std::string& identifier, Utc::duration amount) = 0;
  virtual void IncreaseEventTime(const std::string& identifier, Utc::duration amount) = 0;
  /// It has stood still for so long: both its ends are later.
  virtual void PostponeEvent(const std::string& identifier, Utc::duration amount) = 0;
};

}  // namespace ladle::world::inline persistent_timers
