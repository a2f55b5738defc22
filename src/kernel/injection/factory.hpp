#pragma once
#include <string_view>
#include <type_traits>

#include "kernel/injection/injected.hpp"
#include "kernel/lifetime.hpp"

namespace ladle {

namespace detail {

struct Provider;

/// What a container has promised, for as long as it lives.
struct Source {
  Provider* provider;
  std::string_view type;

  void* get() const;
  void* make(void** given) const;
};

}  // namespace detail

/// Makes objects of one class, each from the values it is called with and from whatever else the class's constructor
/// asks for. The caller owns them; a Factory<T&> answers with an object that somebody else owns, such as the scene.
template <class T, class... Given>
class Factory {
 public:
  using Made = std::conditional_t<std::is_reference_v<T>, T, Owned<T>>;

  explicit Factory(const detail::Source& source) : source_(source) {}

  Made operator()(Given... given) const {
    void* values[] = {const_cast<void*>(static_cast<const volatile void*>(&given))..., nullptr};
    auto* made = static_cast<std::remove_reference_t<T>*>(source_.make(values));
    if constexpr (std::is_reference_v<T>)
      return *made;
    else
      return Made(made);
  }

 private:
  detail::Source source_;
};

/// What is bound as T, made when it is first used.
template <class T>
class Lazy {
 public:
  explicit Lazy(const detail::Source& source) : source_(source) {}

  T& operator*() const {
    if (!object_) object_ = static_cast<T*>(source_.get());
    return *object_;
  }
  T* operator->() const { return &**this; }

 private:
  detail::Source source_;
  mutable T* object_ = nullptr;
};

}  // namespace ladle
