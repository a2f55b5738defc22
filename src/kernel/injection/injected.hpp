#pragma once
#include <cstddef>

/// What a class needs to be made by a container. Installers need kernel/injection/container.hpp, and classes that exist
/// before they are given anything kernel/injection/injectable.hpp.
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

namespace detail {
template <std::size_t size>
struct Letters {
  char text[size]{};
  constexpr Letters(const char (&from)[size]) {
    for (std::size_t i = 0; i < size; ++i) text[i] = from[i];
  }
};
}  // namespace detail

/// A parameter that is bound under a name.
template <class P, detail::Letters id>
struct Named {
  P value;
  operator P() const { return static_cast<P>(value); }
};

}  // namespace ladle
