#pragma once
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

#include "kernel/event.hpp"

/// How accessors tell of changes. Their listeners may throw, come and leave at any time: see Event.
namespace ladle::world {

/// Whether a new listener hears at once how things are, or only of what changes.
enum class InstantCall { No, Yes };

template <class... Args>
Subscription Register(Event<Args...>& event, std::function<void(std::type_identity_t<Args>...)> callback,
                      InstantCall instantCall, std::type_identity_t<Args>... now) {
  if (!callback) return {};
  Subscription listening = event.add(callback);
  if (instantCall == InstantCall::Yes) callback(now...);
  return listening;
}

/// For what happens but once, such as an unlock: its listeners are forgotten when they have been called.
template <class... Args>
class EventOnce {
 public:
  Subscription add(std::function<void(Args...)> callback) {
    if (!callback) return {};
    return listeners_->add(std::move(callback));
  }
  void operator()(Args... args) {
    auto calling = std::exchange(listeners_, std::make_unique<Event<Args...>>());
    (*calling)(args...);
  }

 private:
  std::unique_ptr<Event<Args...>> listeners_ = std::make_unique<Event<Args...>>();
};

/// Calls back once: now if it has happened already, or else when it does.
inline Subscription RegisterOnce(EventOnce<>& event, bool hasHappened, std::function<void()> callback) {
  if (!hasHappened) return event.add(std::move(callback));
  if (callback) callback();
  return {};
}

/// Tells a value: first to those who only want to know that there is news, then to those who want the value.
template <class T>
class EventHandle {
 public:
  Subscription Register(std::function<void()> listener) {
    return listeners_.add([listener = std::move(listener)](const T&) { listener(); });
  }
  Subscription Register(std::function<void(T)> listener) {
    return listeners_.add([listener = std::move(listener)](const T& value) { listener(value); }, 1);
  }
  void Call(const T& value) const { listeners_(value); }

 private:
  Event<const T&> listeners_;
};

}  // namespace ladle::world
