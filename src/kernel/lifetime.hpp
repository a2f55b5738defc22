#pragma once
#include <concepts>
#include <memory>
#include <string_view>
#include <type_traits>
#include <utility>

#include "kernel/cancel.hpp"
#include "kernel/type_key.hpp"

namespace ladle {

namespace detail {
class Frame;

/// What weak references look at. It outlives the object for as long as somebody looks.
struct Anchor {
  bool isHere = true;
};
[[noreturn]] void failEmptyRef(std::string_view type, bool wasSet);
}  // namespace detail

/// Base of every object that runs tasks or that others hold weak references to.
///
/// Its tasks are its member functions that return Task<>: they find their owner by themselves and end with it. Only
/// its owner ends such an object: a scene, a container, an Owned<T>, never a bare delete. Then, in this order:
/// weak references read as empty; the frames of its waiting tasks are destroyed, so that destructors of their locals
/// run but no line after the wait; its token is cancelled for those who tied their own waits to it; it is destroyed.
class Lifetime {
 public:
  Lifetime() = default;
  Lifetime(const Lifetime&) = delete;
  Lifetime& operator=(const Lifetime&) = delete;

  /// For waits of others that should end with this object.
  CancelToken token() const;
  /// Marked for destruction: nobody finds it through a weak reference any more, and it can start no task.
  bool isEnding() const { return isEnding_; }
  /// One of its own tasks is running right now, so it cannot be destroyed before the frame's end.
  bool isBusy() const { return running_ > 0; }

 protected:
  ~Lifetime();

 private:
  friend class detail::Frame;
  template <class T>
  friend class Ref;
  friend void markEnding(Lifetime&);
  friend void endLifetime(Lifetime&);
  const std::shared_ptr<detail::Anchor>& anchor() const;

  mutable Link tasks_;
  mutable std::shared_ptr<detail::Anchor> anchor_;  // made when first asked for, like the token
  mutable std::shared_ptr<detail::CancelState> over_;
  mutable int running_ = 0;
  bool isEnding_ = false;
};

/// For owners only. The first empties all weak references; the second ends the tasks as well. The object must not be
/// busy then, and must be destroyed next.
void markEnding(Lifetime& object);
void endLifetime(Lifetime& object);

/// A weak reference: empty as soon as the object is marked for destruction. Works for interfaces too, as long as the
/// object behind them has a Lifetime. Using an empty one throws std::logic_error.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) : object_(object), anchor_(object ? lifetimeOf(object).anchor() : nullptr) {}
  Ref(T& object) : Ref(&object) {}
  template <std::derived_from<T> U>
  Ref(const Ref<U>& other) : object_(other.object_), anchor_(other.anchor_) {}

  T* get() const { return anchor_ && anchor_->isHere ? object_ : nullptr; }
  explicit operator bool() const { return get(); }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!anchor_ || !anchor_->isHere) detail::failEmptyRef(typeKey<T>.name, bool(anchor_));
    return *object_;
  }
  friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }

 private:
  template <class U>
  friend class Ref;
  static const Lifetime& lifetimeOf(const T* object) {
    if constexpr (std::derived_from<T, Lifetime>)
      return *object;
    else
      return dynamic_cast<const Lifetime&>(*object);
  }
  T* object_ = nullptr;
  std::shared_ptr<detail::Anchor> anchor_;
};

namespace detail {
/// Ends and deletes the object now or, while one of its own tasks runs, at the frame's end.
void endSoon(Lifetime& lifetime, void* object, void (*destroy)(void* object));

struct Ender {
  template <class T>
  void operator()(T* object) const {
    auto destroy = [](void* ending) { delete static_cast<T*>(ending); };
    if constexpr (std::derived_from<T, Lifetime>) return endSoon(*object, object, destroy);
    if constexpr (std::is_polymorphic_v<T> && !std::is_final_v<T>) {
      if (auto* lifetime = dynamic_cast<Lifetime*>(object)) return endSoon(*lifetime, object, destroy);
    }
    destroy(object);
  }
};
}  // namespace detail

/// How to own an object: resetting it or leaving the scope ends its Lifetime properly if it has one, also from inside
/// one of its own tasks, and also behind an interface.
template <class T>
using Owned = std::unique_ptr<T, detail::Ender>;

template <class T, class... Args>
Owned<T> makeOwned(Args&&... args) {
  return Owned<T>(new T(std::forward<Args>(args)...));
}

}  // namespace ladle
