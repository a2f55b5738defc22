#pragma once
#include "kernel/injection/parameters.hpp"

/// Declares what an object that exists already is given: a scene's component, a graph's node. This is for a class that
/// only keeps it, in the members that are named here, after them:
///
///   WANTS(Cashier, signals_, queue_, maybe(inspector_));
///
/// A T* asks for what is bound as T, or is null with maybe() when there is none for this class. Members of other types
/// ask like a parameter of INJECTED. Every class of a hierarchy may have a line of its own; the base's is served first,
/// and access rules judge the object's own class at each level.
#define WANTS(Class, ...)                                                  \
  LADLE_INJECT_LEVEL(Class, decltype(::ladle::detail::wants(__VA_ARGS__))) \
  void keepWanted(void** found) {                                          \
    ::ladle::detail::keep(found, __VA_ARGS__);                             \
  }                                                                        \
  template <class>                                                         \
  friend struct ::ladle::detail::Parameters

/// The same for a class that does more with what it gets, or asks for something Named. It has a method for that, whose
/// parameters are those of INJECTED. Neither takes plain values.
///
///   INJECT(Cashier, (SignalBus& bus, Named<Transform&, "EntrancePoint"> entrance));
#define INJECT(Class, Parameters)            \
  LADLE_INJECT_LEVEL(Class, void Parameters) \
  void Inject Parameters

#define LADLE_INJECT_LEVEL(Class, ...)                                                        \
  [[maybe_unused]] friend constexpr ::ladle::detail::Level<Class, __VA_ARGS__> injectLevel(   \
      const Class*, ::ladle::detail::NotFor<Class>) {                                         \
    return {};                                                                                \
  }                                                                                           \
  const ::ladle::detail::InjectLevel* injectLevel() const override {                          \
    return ::ladle::detail::InjectLevelOf<::ladle::detail::NearestLevel<Class, void>>::get(); \
  }

namespace ladle {

namespace detail {
struct InjectLevel;
}

/// Base of whatever a container can inject. Objects that a container makes may be injected too: right after the
/// constructor, when others can find the object already, so circles may go through what they get then.
class Injectable {
 public:
  virtual ~Injectable() = default;

 private:
  friend class Container;
  virtual const detail::InjectLevel* injectLevel() const { return nullptr; }
};

namespace detail {

/// What one class of a hierarchy is given.
struct InjectLevel {
  const InjectLevel* base;
  std::span<const Need> needs;
  void (*call)(Injectable& object, void** arguments);
};

template <class Class, class Asked>
struct Level {};

/// Together these find the nearest class that has a level: the pointer ranks the bases, and the second parameter leaves
/// out the class that asks for its base's.
template <class T>
struct Above {};
template <class Class>
struct NotFor {
  template <class T>
    requires(!std::is_same_v<T, Class>)
  constexpr NotFor(Above<T>) {}
};
Level<void, void> injectLevel(const void*, ...);
template <class Class, class Asker>
using NearestLevel = decltype(injectLevel(static_cast<const Class*>(nullptr), Above<Asker>()));

template <class Level>
struct InjectLevelOf;
template <>
struct InjectLevelOf<Level<void, void>> {
  static constexpr const InjectLevel* get() { return nullptr; }
};
template <class Class, class Asked>
struct InjectLevelOf<Level<Class, Asked>> {
  static void call(Injectable& object, void** arguments) {
    Parameters<Asked>::inject(static_cast<Class&>(object), arguments, typename Parameters<Asked>::Indices());
  }
  static constexpr InjectLevel level{InjectLevelOf<NearestLevel<Class, Class>>::get(), Parameters<Asked>::needs, &call};
  static constexpr const InjectLevel* get() { return &level; }
};

/// How a member asks.
template <class M>
struct Wanted : Parameter<M> {
  static_assert(Parameter<M>::need.ask != Ask::Given, "WANTS takes no plain values");
};
template <class T>
struct Wanted<T*> : Parameter<T*> {
  static constexpr Need need = Parameter<T&>::need;
};
template <class T>
struct Maybe {
  T*& member;
  void operator=(T* found) { member = found; }
};
template <class T>
struct Wanted<Maybe<T>> : Parameter<T*> {};

template <class... M>
struct Members {};
template <class... M>
Members<M...> wants(const M&... members);
template <class... M>
void keep(void** found, M&&... members) {
  ((members = Wanted<std::remove_reference_t<M>>::take(*found++)), ...);
}
template <class... M>
struct Parameters<Members<M...>> {
  using Indices = std::index_sequence<>;
  static constexpr Need needs[] = {Wanted<M>::need...};
  template <class T>
  static void inject(T& object, void** found, Indices) {
    object.T::keepWanted(found);
  }
};

}  // namespace detail

template <class T>
detail::Maybe<T> maybe(T*& member) {
  return {member};
}

}  // namespace ladle
