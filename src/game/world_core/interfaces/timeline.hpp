#pragma once
#include <functional>
#include <vector>

#include "kernel/clock.hpp"

namespace ladle::world::inline systems {

/// What can make a timer stand still. The events of TimelineEventSystem have an enum of their own by this name.
enum class TimerStopPurpose {
  OnPause,         // the player has put the game away
  BoostPopupOpen,  // a screen covers the restaurant
  Nonstop,         // nothing
};

/// Timers of a loaded world, by the numbers that it gives them. They end with the world; what must go on while the game
/// is closed belongs to IPersistentTimelineEventManager.
class ITimeline {
 public:
  virtual ~ITimeline() = default;

  virtual bool EventIdExists(int id) const = 0;
  /// Calls back after so many seconds, and then again and again if it is continuous, though at most once a frame.
  virtual int AddEvent(float secondsToCall, bool isContinuous, std::function<void()> eventAction,
                       std::vector<TimerStopPurpose> purpose) = 0;
  /// Counted from when the time that runs now began.
  virtual void UpdateEventTime(int id, float secondsToCall) = 0;

  /// Makes it run so many times as fast, all of the time that runs now included.
  virtual void AddBoostForEvent(int id, float timeMultiplier) = 0;
  virtual void RemoveBoostForEvent(int id) = 0;

  /// Up to the first that is not there.
  virtual void RemoveTimerEvents(const std::vector<int>& ids) = 0;
  virtual void RemoveEvent(int id) = 0;

  // As if it were neither boosted nor stopped. These throw when there is no such timer.
  virtual Utc GetInvokeTimeForEventId(int id) const = 0;
  virtual Utc::duration GetRemainingTimeForEventId(int id) const = 0;

  /// Its time goes on, but it does not call until it is resumed. These two throw when there is no such timer.
  virtual void ContinuousPause(int id) = 0;
  virtual void ContinuousResume(int id) = 0;

  /// Timers that list the purpose stand still until they have been resumed as often as they were stopped.
  virtual void StopTimeline(TimerStopPurpose purpose) = 0;
  virtual void ResumeTimeline(TimerStopPurpose purpose) = 0;
};

}  // namespace ladle::world::inline systems
