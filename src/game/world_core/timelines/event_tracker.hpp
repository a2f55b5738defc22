#pragma once
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/event_timeline.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::TimelineEventSystem {

class TimelineEventTracker final : public ITimelineEventTracker,
                                   public Lifetime,
                                   public std::enable_shared_from_this<TimelineEventTracker> {
 public:
  /// For an event whose time is over.
  explicit TimelineEventTracker(const Clock& clock) : clock_(clock) {}
  TimelineEventTracker(const Clock& clock, const ITimelineEvent& event, ITimelineUpdateTracker& updates);

  Subscription BindToRemainingTime(TimelineTick tickDelegate) override;
  int SecondsLeft() const override { return secondsLeft_; }

 private:
  void OnInvocationTimeChanged(const std::string& eventIdentifier, int changeInSeconds);
  int CountSeconds() const;
  void StartCount();
  Task<> CountRemainingTime(CancelToken token);

  const Clock& clock_;
  Utc invocationTime_{};
  std::string identifier_;
  int secondsLeft_ = 0;
  bool isBound_ = false;
  CancelSource cts_;
  Event<Utc::duration> TickListeners;
  Subscription listening_;
};

/// Finds events of the world, and those that the container above has for all worlds.
class TimelineEventTrackerHandler final : public ITimelineEventTrackerHandler {
 public:
  INJECTED(TimelineEventTrackerHandler, (const Clock& clock, std::vector<TimelineSystem*> timelines));
  std::shared_ptr<ITimelineEventTracker> GetTracker(const std::string& identifier) override;

 private:
  const Clock& clock_;
  std::vector<TimelineSystem*> timelines_;
};

}  // namespace ladle::world::TimelineEventSystem
