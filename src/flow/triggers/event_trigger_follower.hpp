#pragma once
#include <functional>
#include <string>
#include <typeinfo>

#include "flow/triggers/event_trigger.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline event_trigger {

enum class StopAfterEventCalled { No, Yes };

/// Counts the signals that meet a trigger, from its construction on, for those who wait for one:
///
///   auto follower = makeOwned<EventTriggerFollower>(bus, trigger, StopAfterEventCalled::Yes);
///   co_await follower->WaitUntilEventIsCalled(token);
class EventTriggerFollower : public Lifetime, public IDisposable {
 public:
  /// Throws std::logic_error when the bus has no such signal.
  INJECTED(EventTriggerFollower, (SignalBus & bus, EventTrigger trigger, StopAfterEventCalled stop));

  /// Ends in the update after the next match. A follower that has stopped has no next one.
  Task<> WaitUntilEventIsCalled(CancelToken token = {});

  /// Hears what a derived follower hands on with OnListeners(). Another type than the trigger's is logged.
  template <class Signal>
  Subscription Subscribe(std::function<void(const Signal&)> callback) {
    if (!IsOfTheTrigger(typeid(Signal))) return {};
    return listeners_.add([this, callback = std::move(callback)](const AnySignal& signal) {
      if (!isDisposed_) callback(*signal.as<Signal>());
    });
  }

  /// For good.
  void Unsubscribe() { following_.end(); }
  /// Drops the listeners too.
  void Dispose() override;

 protected:
  /// With each signal that meets the trigger.
  virtual void OnEventCalled(const AnySignal& signal);
  virtual void OnListeners(const AnySignal& signal) { listeners_(signal); }

 private:
  bool IsOfTheTrigger(const std::type_info& type) const;

  std::string signalName_;
  StopAfterEventCalled stop_;
  unsigned matches_ = 0;
  bool isDisposed_ = false;
  Event<const AnySignal&> listeners_;
  Subscription following_;
};

}  // namespace ladle::zeph::inline event_trigger
