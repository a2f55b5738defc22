#pragma once
#include <cstddef>
#include <type_traits>

/// What a class needs to live in a container; installers need kernel/container.hpp.
///
///   class StockController final : public IStockController, public IInitializable {
///    public:
///     INJECTED(StockController, (IPersistentStateData& state, SignalBus& bus, IZephLogger* log));
///     void Initialize() override;
namespace ladle {

class Container;
template <class T, class... Args>
class Factory;
template <class T>
class Lazy;

/// Declares the constructor that the container calls; it is defined like any other. A parameter's type says what is
/// asked for:
///
///   T&                 what is bound as T; a `const T&` may have a binding and an access rule of its own
///   T*                 the same, or null when there is none for this class
///   std::vector<T*>    all that is bound as T, in binding order
///   Owned<T>           a new one of its own, from a binding that is made anew() for each
///   Lazy<T>            what is bound as T, made at first use: this breaks circles
///   Factory<T, Args>   makes objects later, from these values and whatever else their constructor asks for
///   Container&         the container that makes the object
///   Named<P, "Id">     any of these, bound under that name; Named<int, "Id"> is a copy of a bound value
///   int, std::string   any other value is given by whoever makes the object: a factory's caller, or given() in the
///                      binding; Given<T&> and Given<T*> mark references and pointers as such
#define INJECTED(Class, Parameters) \
  using Injected = void Parameters; \
  explicit Class Parameters

/// Declares a method that the container calls on an object which it did not construct (a scene's component, a graph's
/// node), or right after it has constructed it. Every class of a hierarchy may have its own; the base's is called
/// first. Parameters are the same as above.
///
///   INJECT(Cashier, (SignalBus& bus, Named<Transform&, "EntrancePoint"> entrance));
#define INJECT(Class, Parameters)                                                               \
  [[maybe_unused]] friend constexpr ::ladle::detail::Level<Class, void Parameters> injectLevel( \
      const Class*, ::ladle::detail::NotFor<Class>) {                                           \
    return {};                                                                                  \
  }                                                                                             \
  void Inject Parameters

/// The container makes whatever is bound under one of these, and calls it: lower order numbers first, then in binding
/// order. Disposal goes from the youngest object to the oldest; it may be called twice, and the object may live on.
struct IInitializable {
  virtual ~IInitializable() = default;
  virtual void Initialize() = 0;
};
struct ITickable {
  virtual ~ITickable() = default;
  virtual void Tick() = 0;
};
struct ILateTickable {
  virtual ~ILateTickable() = default;
  virtual void LateTick() = 0;
};
struct IFixedTickable {
  virtual ~IFixedTickable() = default;
  virtual void FixedTick() = 0;
};
struct IDisposable {
  virtual ~IDisposable() = default;
  virtual void Dispose() = 0;
};

/// A reference or pointer that is given by whoever makes the object.
template <class P>
struct Given {
  P value;
  operator P() const { return static_cast<P>(value); }
};

template <std::size_t size>
struct Text {
  char letters[size]{};
  constexpr Text(const char (&text)[size]) {
    for (std::size_t i = 0; i < size; ++i) letters[i] = text[i];
  }
};
/// A parameter that is bound under a name.
template <class P, Text id>
struct Named {
  P value;
  operator P() const { return static_cast<P>(value); }
};

namespace detail {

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

}  // namespace detail
}  // namespace ladle
