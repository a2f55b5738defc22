#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "kernel/clock.hpp"
#include "kernel/event.hpp"

/// Events that happen at a moment of universal time, whatever the game does. They bear names.
namespace ladle::world::TimelineEventSystem {

/// Not the one for the timers of a loaded world, which has another order.
enum class TimerStopPurpose { OnPause, Nonstop };

class ITimelineEvent {
 public:
  virtual ~ITimelineEvent() = default;
  virtual const std::string& GetIdentifier() const = 0;
  virtual Utc GetRequestTime() const = 0;
  virtual Utc GetInvocationTime() const = 0;
  virtual void OnTimelineEvent() = 0;
  virtual void SetInvocationTime(Utc newInvocationTime) = 0;
  virtual const std::vector<TimerStopPurpose>& StopPurposes() const = 0;

  // The timeline notes here how often the event has been stopped, and since when.
  Utc CounterStopTime;
  int StopRequestCounter = 0;
};

class ITimelineSystem {
 public:
  virtual ~ITimelineSystem() = default;

  /// An event whose name is taken is left out. One that is due already happens inside the call, unless another is just
  /// happening.
  virtual void AddEvent(std::vector<std::shared_ptr<ITimelineEvent>> events) = 0;
  /// Without an identifier it gets one of its own.
  virtual void AddEvent(Utc invocationTime, std::function<void()> action, std::string identifier = {}) = 0;

  // These throw when there is no such event.
  virtual void ReduceEventInvocationTime(const std::string& identifier, Utc::duration amount) = 0;
  virtual void IncreaseEventInvocationTime(const std::string& identifier, Utc::duration amount) = 0;

  /// Stops the events that list the purpose and are there now.
  virtual void StopTimeline(TimerStopPurpose purpose) = 0;
  /// Answers which of them go on now, and how much later they will happen.
  virtual std::map<std::string, Utc::duration> ResumeTimeline(TimerStopPurpose purpose) = 0;
};

class ITimelineEventAccess {
 public:
  virtual ~ITimelineEventAccess() = default;
  /// None when there is no such event. Stopped ones count.
  virtual std::shared_ptr<ITimelineEvent> TryGetTimelineEvent(const std::string& identifier) const = 0;
};

using InvocationTimeChanged = std::function<void(const std::string& eventIdentifier, int changeInSeconds)>;

class ITimelineUpdateTracker {
 public:
  virtual ~ITimelineUpdateTracker() = default;
  /// Calls back when an event has been moved: later if the change is positive.
  virtual Subscription SubscribeToInvocationTimeChanged(InvocationTimeChanged callback) = 0;
};

using TimelineTick = std::function<void(Utc::duration remainingTime)>;

/// Counts down to an event, for players to read.
class ITimelineEventTracker {
 public:
  virtual ~ITimelineEventTracker() = default;
  /// Calls back at once and then twice a second with the whole seconds that are left, and with zero at the end. The
  /// tracker counts for as long as the subscription lasts, also when nobody else keeps it.
  virtual Subscription BindToRemainingTime(TimelineTick tickDelegate) = 0;
  /// The event's whole length until somebody is bound.
  virtual int SecondsLeft() const = 0;
};

class ITimelineEventTrackerHandler {
 public:
  virtual ~ITimelineEventTrackerHandler() = default;
  /// A new one. Where there is no such event its time is over.
  virtual std::shared_ptr<ITimelineEventTracker> GetTracker(const std::string& identifier) = 0;
};

}  // namespace ladle::world::TimelineEventSystem
