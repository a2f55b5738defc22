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
      : _identifier(std::move(identifier)),
        _requestTime(requestTime),
        _invocationTime(invocationTime),
        _callback(std::move(callback)) {}

  const std::string& GetIdentifier() const override { return _identifier; }
  Utc GetRequestTime() const override { return _requestTime; }
  Utc GetInvocationTime() const override { return _invocationTime; }
  void OnTimelineEvent() override {
    if (_callback) _callback();
  }
  void SetInvocationTime(Utc newInvocationTime) override { _invocationTime = newInvocationTime; }
  const std::vector<TimerStopPurpose>& StopPurposes() const override { return _stopPurposes; }

 private:
  std::string _identifier;
  Utc _requestTime, _invocationTime;
  std::function<void()> _callback;
  std::vector<TimerStopPurpose> _stopPurposes{TimerStopPurpose::Nonstop};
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
  zeph::IZephLogger& _logger;
  CrashReporter* crashes_;
  std::vector<std::shared_ptr<ITimelineEvent>> events_;  // in the order in which they came
  Event<const std::string&, int> invocationTimeChanged_;
  CancelSource _cts;
  bool _midEventCall = false;
};

}  // namespace ladle::world::TimelineEventSystem
