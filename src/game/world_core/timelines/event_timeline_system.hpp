#pragma once
#include "foundation/forward.hpp"
#include "game/world_core/interfaces/event_timeline.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle::world::TimelineEventSystem {

/// An event that only calls back. It gets what it lacks from the timeline.
class TimelineEvent final : public ITimelineEvent {
 public:
  TimelineEvent(std::string identifier, Utc requestTime, Utc invocationTime, std::function<void()> callback)
      : identifier_(std::move(identifier)),
        requestTime_(requestTime),
        invocationTime_(invocationTime),
        callback_(std::move(callback)) {}

  const std::string& GetIdentifier() const override { return identifier_; }
  Utc GetRequestTime() const override { return requestTime_; }
  Utc GetInvocationTime() const override { return invocationTime_; }
  void OnTimelineEvent() override {
    if (callback_) callback_();
  }
  void SetInvocationTime(Utc newInvocationTime) override { invocationTime_ = newInvocationTime; }
  const std::vector<TimerStopPurpose>& StopPurposes() const override { return stopPurposes_; }

 private:
  std::string identifier_;
  Utc requestTime_, invocationTime_;
  std::function<void()> callback_;
  std::vector<TimerStopPurpose> stopPurposes_{TimerStopPurpose::Nonstop};
};

/// Waits for the earliest event and for nothing else. No two events share a moment: if two would, the one that was
/// added later is put off by a millisecond. An event that fails is logged, and over like any other.
class TimelineSystem final : public ITimelineSystem,
                             public ITimelineEventAccess,
                             public ITimelineUpdateTracker,
                             public IDisposable,
                             public Lifetime {
 public:
  INJECTED(TimelineSystem, (const Clock& clock, Random& random, zeph::IZephLogger& logger, CrashReporter* crashes));

  void AddEvent(std::vector<std::shared_ptr<ITimelineEvent>> events) override;
  void AddEvent(Utc invocationTime, std::function<void()> action, std::string identifier = {}) override;
  void ReduceEventInvocationTime(const std::string& identifier, Utc::duration amount) override;
  void IncreaseEventInvocationTime(const std::string& identifier, Utc::duration amount) override;
  void StopTimeline(TimerStopPurpose purpose) override;
  std::map<std::string, Utc::duration> ResumeTimeline(TimerStopPurpose purpose) override;

  std::shared_ptr<ITimelineEvent> TryGetTimelineEvent(const std::string& identifier) const override;
  Subscription SubscribeToInvocationTimeChanged(InvocationTimeChanged callback) override;

  void Dispose() override;

 private:
  void Move(const std::string& identifier, Utc::duration change);
  Utc FreeMoment(Utc moment) const;
  std::shared_ptr<ITimelineEvent> Earliest() const;
  void PlanNext();
  Task<> WaitForNext(CancelToken token);
  void Run(const std::shared_ptr<ITimelineEvent>& event);

  const Clock& clock_;
  Random& random_;
  zeph::IZephLogger& logger_;
  CrashReporter* crashes_;
  std::vector<std::shared_ptr<ITimelineEvent>> events_;  // in the order in which they came
  Event<const std::string&, int> invocationTimeChanged_;
  CancelSource cts_;
  bool midEventCall_ = false;
};

}  // namespace ladle::world::TimelineEventSystem
