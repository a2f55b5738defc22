#pragma once
#include "kernel/injection/parameters.hpp"

namespace ladle {

namespace detail {
struct InjectLevel;
}

/// Declares how an object that exists already gets what it needs: a scene's component, a graph's node. Every class of a
/// hierarchy may have an Inject method of its own; the base's is called first. Parameters are those of INJECTED, plain
/// values excepted, and access rules judge the object's own class at each level.
///
///   INJECT(Cashier, (SignalBus& bus, Named<Transform&, "EntrancePoint"> entrance));
#define INJECT(Class, Parameters)                                                                 \
  [[maybe_unused]] friend constexpr ::ladle::detail::Level<Class, void Parameters> injectLevel(   \
      const Class*, ::ladle::detail::NotFor<Class>) {                                             \
    return {};                                                                                    \
  }                                                                                               \
  const ::ladle::detail::InjectLevel* injectLevel() const override {                              \
    return ::ladle::detail::InjectLevelOf<::ladle::detail::Level<Class, void Parameters>>::get(); \
  }                                                                                               \
  void Inject Parameters

/// Base of whatever a container can inject. Objects that a container makes may have Inject methods too: they are called
/// right after the constructor, when others can find the object already, so circles may go through them.
class Injectable {
 public:
  virtual ~Injectable() = default;

 private:
  friend class Container;
  virtual const detail::InjectLevel* injectLevel() const { return nullptr; }
};

namespace detail {

/// One class's Inject method.
struct InjectLevel {
  const InjectLevel* base;
  std::span<const Need> needs;
  void (*call)(Injectable& object, void** arguments);
};

template <class Class, class Signature>
struct Level {};

/// Together these find the nearest base that has an INJECT: the pointer ranks the bases, and the second parameter
/// leaves out the class that asks.
template <class T>
struct Above {};
template <class Class>
struct NotFor {
  template <class T>
    requires(!std::is_same_v<T, Class>)
  constexpr NotFor(Above<T>) {}
};
Level<void, void> injectLevel(const void*, ...);

template <class Level>
struct InjectLevelOf {
  static constexpr const InjectLevel* get() { return nullptr; }
};
template <class Class, class... P>
struct InjectLevelOf<Level<Class, void(P...)>> {
  using Base = decltype(injectLevel(static_cast<const Class*>(nullptr), Above<Class>()));
  static void call(Injectable& object, void** arguments) {
    Parameters<void(P...)>::inject(static_cast<Class&>(object), arguments, std::index_sequence_for<P...>());
  }
  static constexpr InjectLevel level{InjectLevelOf<Base>::get(), Parameters<void(P...)>::needs, &call};
  static constexpr const InjectLevel* get() { return &level; }
};

}  // namespace detail
}  // namespace ladle
