#include "game/world_core/timelines/event_tracker.hpp"

#include <algorithm>
#include <ranges>

#include "game/world_core/timelines/event_timeline_system.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::TimelineEventSystem {

TimelineEventTracker::TimelineEventTracker(const Clock& clock, const ITimelineEvent& event,
                                           ITimelineUpdateTracker& updates)
    : clock_(clock),
      invocationTime_(event.GetInvocationTime()),
      identifier_(event.GetIdentifier()),
      secondsLeft_(int((event.GetInvocationTime() - event.GetRequestTime()) / std::chrono::seconds(1))),
      listening_(updates.SubscribeToInvocationTimeChanged(
          [this](auto& identifier, int change) { OnInvocationTimeChanged(identifier, change); })) {}

Subscription TimelineEventTracker::BindToRemainingTime(TimelineTick tickDelegate) {
  if (!std::exchange(isBound_, true)) {
    secondsLeft_ = CountSeconds();
    if (secondsLeft_ > 1) StartCount();
  }
  auto binding = TickListeners.add([keep = shared_from_this(), tickDelegate](auto left) { tickDelegate(left); });
  tickDelegate(std::chrono::seconds(secondsLeft_));
  return binding;
}

/// What has begun counts: 4.2 seconds are 5.
int TimelineEventTracker::CountSeconds() const {
  auto left = std::chrono::ceil<std::chrono::seconds>(invocationTime_ - clock_.steadyUtc());
  return std::max(0, int(left.count()));
}

void TimelineEventTracker::StartCount() {
  cts_.cancel();
  cts_ = {};
  CountRemainingTime(cts_.token()).forget();
}

Task<> TimelineEventTracker::CountRemainingTime(CancelToken token) {
  while (secondsLeft_ >= 2) {
    secondsLeft_ = CountSeconds();
    TickListeners(std::chrono::seconds(secondsLeft_));
    if (!co_await seconds(0.5, TimeKind::Real, token).quietly()) co_return;
  }
  TickListeners(std::chrono::seconds(0));
}

void TimelineEventTracker::OnInvocationTimeChanged(const std::string& eventIdentifier, int changeInSeconds) {
  if (eventIdentifier != identifier_) return;
  invocationTime_ += std::chrono::seconds(changeInSeconds);
  secondsLeft_ += changeInSeconds;
  if (secondsLeft_ > 1) return StartCount();
  cts_.cancel();
  TickListeners(std::chrono::seconds(0));
}

TimelineEventTrackerHandler::TimelineEventTrackerHandler(const Clock& clock, std::vector<TimelineSystem*> timelines)
    : clock_(clock), timelines_(std::move(timelines)) {}

std::shared_ptr<ITimelineEventTracker> TimelineEventTrackerHandler::GetTracker(const std::string& identifier) {
  for (TimelineSystem* timeline : timelines_ | std::views::reverse)
    if (auto event = timeline->TryGetTimelineEvent(identifier))
      return makeOwned<TimelineEventTracker>(clock_, *event, *timeline);
  return makeOwned<TimelineEventTracker>(clock_);
}

}  // namespace ladle::world::TimelineEventSystem
