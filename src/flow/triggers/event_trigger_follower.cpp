/*
 * Counts the matches of a trigger and lets tasks wait for the next one. Each wait remembers the
 * count at its start, so several can end with the same match.
 */
#include "flow/triggers/event_trigger_follower.hpp"

#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/waits.hpp"

namespace ladle::zeph::inline event_trigger {

EventTriggerFollower::EventTriggerFollower(SignalBus& bus, EventTrigger trigger, StopAfterEventCalled stop)
    : signalName_(trigger.SignalName()),
      stop_(stop),
      following_(trigger.Follow(bus, [this](const AnySignal& signal) { OnEventCalled(signal); })) {}

void EventTriggerFollower::OnEventCalled(const AnySignal&) {
  ++matches_;
  if (stop_ == StopAfterEventCalled::Yes) Unsubscribe();
}

Task<> EventTriggerFollower::WaitUntilEventIsCalled(CancelToken token) {
  // Earlier matches do not count. Testing for a difference, not for more, also holds when the
  // unsigned count wraps to 0.
  co_await nextFrameWhen([this, before = matches_] { return matches_ != before; }, token);
}

void EventTriggerFollower::Dispose() {
  Unsubscribe();
  isDisposed_ = true;
}

bool EventTriggerFollower::IsOfTheTrigger(const std::type_info& type) const {
  const Class& given = classOf(type);
  if (given.fullName == signalName_) return true;
  // Without a dot, rfind gives npos, and npos + 1 is 0, so the whole name is shown.
  console::error("Failed to subscribe to event. Target method has parameter of type " + std::string(given.name) +
                 " expected " + signalName_.substr(signalName_.rfind('.') + 1));
  return false;
}

}  // namespace ladle::zeph::inline event_trigger
