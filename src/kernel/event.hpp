#pragma once
#include <algorithm>
#include <array>
#include <cstddef>
#include <cstring>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace ladle {

/// One listener's seat in a list of listeners.
class Listening {
 public:
  virtual ~Listening() = default;
  virtual void end() = 0;
};

/// Owns a listening: when it ends, the listener is called no more. May outlive what it listens to.
class [[nodiscard]] Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::weak_ptr<Listening> listening) : listening_(std::move(listening)) {}
  Subscription(Subscription&& other) noexcept : listening_(std::exchange(other.listening_, {})) {}
  Subscription& operator=(Subscription&& other) noexcept {
    if (this != &other) {
      end();
      listening_ = std::exchange(other.listening_, {});
    }
    return *this;
  }
  ~Subscription() { end(); }

  void end() {
    if (auto listening = std::exchange(listening_, {}).lock()) listening->end();
  }
  bool isActive() const { return !listening_.expired(); }

 private:
  std::weak_ptr<Listening> listening_;
};

/// The listenings of one owner, ended together.
class Subscriptions {
 public:
  Subscriptions& operator+=(Subscription subscription) {
    std::erase_if(all_, [](const Subscription& old) { return !old.isActive(); });
    all_.push_back(std::move(subscription));
    return *this;
  }
  void clear() {
    auto ending = std::exchange(all_, {});
    ending.clear();
  }

 private:
  std::vector<Subscription> all_;
};

/// Tells one (object, method) pair from another, so that a listener can be removed by naming it again.
class MethodKey {
 public:
  MethodKey() = default;
  template <class T, class Method>
  MethodKey(const T* object, Method method) : object_(object) {
    static_assert(sizeof method <= sizeof method_);
    std::memcpy(method_.data(), &method, sizeof method);
  }
  bool operator==(const MethodKey&) const = default;
  explicit operator bool() const { return object_; }

 private:
  const void* object_ = nullptr;
  std::array<std::byte, 16> method_{};
};

namespace detail {
void reportListener(std::exception_ptr failure);
}

/// A list of listeners. A call reaches those who listened when it began, in the order they came (lower order numbers
/// first), except those who left meanwhile. A listener that throws is logged; the others and the caller never notice.
/// Listeners may come, leave, call again and destroy the event itself during a call. On the main thread only.
template <class... Args>
class Event {
 public:
  using Listener = std::function<void(Args...)>;

  Event() = default;
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;

  Subscription add(Listener listener, int order = 0) { return add(MethodKey(), std::move(listener), order); }

  template <class T, class Base>
  Subscription add(T* object, void (Base::*method)(Args...), int order = 0) {
    return add(MethodKey(object, method), [object, method](Args... args) { (object->*method)(args...); }, order);
  }

  /// For a listener that calls the method in its own way.
  Subscription add(MethodKey key, Listener listener, int order = 0) {
    auto seat = std::make_shared<Seat>();
    seat->list = this;
    seat->key = key;
    seat->order = order;
    seat->listener = std::move(listener);
    Seats& seats = edit();
    auto later = std::find_if(seats.begin(), seats.end(), [order](auto& other) { return other->order > order; });
    seats.insert(later, seat);
    return Subscription(seat);
  }

  /// Removes the first such listener; harmless when there is none.
  template <class T, class Base>
  void remove(T* object, void (Base::*method)(Args...)) {
    remove(MethodKey(object, method));
  }
  void remove(MethodKey key) {
    if (!seats_ || !key) return;
    for (auto& seat : *seats_) {
      if (seat->key != key) continue;
      auto leaving = seat;
      return leaving->end();
    }
  }

  void operator()(Args... args) const {
    if (!seats_) return;
    auto now = seats_;  // lists are replaced, not edited, while somebody walks them
    for (auto& seat : *now) {
      if (!seat->list) continue;
      try {
        seat->listener(args...);
      } catch (...) {
        detail::reportListener(std::current_exception());
      }
    }
  }

  bool isEmpty() const { return !seats_ || seats_->empty(); }
  std::size_t count() const { return seats_ ? seats_->size() : 0; }

  ~Event() {
    if (!seats_) return;
    for (auto& seat : *seats_) seat->list = nullptr;
  }

 private:
  struct Seat final : Listening {
    Event* list = nullptr;  // none once it has left
    MethodKey key;
    int order = 0;
    Listener listener;
    void end() override {
      if (Event* from = std::exchange(list, nullptr)) from->leave(this);
    }
  };
  using Seats = std::vector<std::shared_ptr<Seat>>;

  Seats& edit() {
    if (!seats_) seats_ = std::make_shared<Seats>();
    if (seats_.use_count() > 1) seats_ = std::make_shared<Seats>(*seats_);
    return *seats_;
  }
  void leave(const Seat* seat) {
    Seats& seats = edit();
    auto place = std::find_if(seats.begin(), seats.end(), [seat](auto& other) { return other.get() == seat; });
    auto last = std::move(*place);  // ends here, when the list is whole again
    seats.erase(place);
  }

  std::shared_ptr<Seats> seats_;  // none until somebody listens
};

}  // namespace ladle
