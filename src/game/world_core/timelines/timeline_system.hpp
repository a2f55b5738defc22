#pragma once
#include "foundation/forward.hpp"
#include "game/world_core/interfaces/timeline.hpp"
#include "kernel/event.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline systems {

/// The timers of a loaded world; what happens at a moment of universal time is in TimelineEventSystem::TimelineSystem.
/// Compares clocks once a frame. Timers that are due in the same frame call in the order in which they would have been
/// due without boosts. Actions may add, change and remove timers, their own included.
class TimelineSystem final : public ITimeline, public IInitializable, public IDisposable, public ITickable {
 public:
  INJECTED(TimelineSystem,
           (const Clock& clock, zeph::IZephLogger& logger, zeph::IApplicationEventListener& applicationEventListener));

  bool EventIdExists(int id) const override;
  int AddEvent(float secondsToCall, bool isContinuous, std::function<void()> eventAction,
               std::vector<TimerStopPurpose> purpose) override;
  void UpdateEventTime(int id, float secondsToCall) override;
  void AddBoostForEvent(int id, float timeMultiplier) override;
  void RemoveBoostForEvent(int id) override;
  void RemoveTimerEvents(const std::vector<int>& ids) override;
  void RemoveEvent(int id) override;
  Utc GetInvokeTimeForEventId(int id) const override;
  Utc::duration GetRemainingTimeForEventId(int id) const override;
  void ContinuousPause(int id) override;
  void ContinuousResume(int id) override;
  void StopTimeline(TimerStopPurpose purpose) override;
  void ResumeTimeline(TimerStopPurpose purpose) override;

  void Initialize() override;
  void Dispose() override { pausing_.end(); }
  void Tick() override;

 private:
  struct TimerEvent {
    int EventId = 0;
    Utc CounterBeginTime, CounterStopTime;
    float SecondsToCall = 0, Boost = 1;
    bool IsContinuous = false, IsLoopPaused = false;
    int StopRequestCounter = 0;
    std::vector<TimerStopPurpose> StopPurpose;
    std::function<void()> EventAction;

    Utc DueTime(float boost = 1) const;
    bool IsDue(Utc now) const;
    void Stop(Utc now);
  };

  void Call(int id, Utc now);
  bool Remove(int id);
  void Sort();

  const Clock& clock_;
  zeph::IZephLogger& logger_;
  zeph::IApplicationEventListener& applicationEventListener_;
  std::vector<TimerEvent> timerEvents_;
  std::vector<TimerStopPurpose> requestedWaits_;
  int idCounter_ = 1;
  Subscription pausing_;
};

}  // namespace ladle::world::inline systems
