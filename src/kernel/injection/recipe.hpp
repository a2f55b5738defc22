/*
 * Describes a class by plain data and function pointers, so that code which knows an object only
 * as void* can still make, inspect and destroy it. RecipeOf<T> fills such a Recipe from the
 * constructor that T declares. Values keeps the plain arguments for a call and yields their
 * places, and MakerOf wraps a user's function so that it reads its arguments from the same kind of
 * array. Each void* must come from a pointer of exactly the type that the receiving function casts
 * back to.
 */
#pragma once
#include <functional>
#include <tuple>
#include <typeinfo>

#include "kernel/injection/injectable.hpp"

/// What the container knows of the classes it makes.
namespace ladle::detail {

// A class without Injected counts as having a constructor with no parameters.
template <class T>
struct ConstructorOf {
  using Type = Parameters<void()>;
};
template <class T>
  requires requires { typename T::Injected; }
struct ConstructorOf<T> {
  using Type = Parameters<typename T::Injected>;
};

struct Recipe {
  const TypeKey* key;
  const std::type_info* type;
  std::span<const Need> needs;
  void* (*make)(void** arguments);  // none where it cannot construct the class
  Injectable* (*injectable)(void* object);
  Lifetime* (*lifetime)(void* object);
  void (*destroy)(void* object);
};
template <class T>
struct RecipeOf {
  using Constructor = typename ConstructorOf<T>::Type;
  static void* make(void** arguments) {
    return Constructor::template make<T>(arguments, typename Constructor::Indices());
  }
  // Null for abstract classes and for those with neither Injected nor a default constructor. The
  // constexpr branch also keeps make() from being instantiated for them, where its new-expression
  // would not compile.
  static constexpr auto maker() -> void* (*)(void**) {
    if constexpr (!std::is_abstract_v<T> && (requires { typename T::Injected; } || std::is_default_constructible_v<T>))
      return &make;
    else
      return nullptr;
  }
  static Injectable* injectable([[maybe_unused]] void* object) {
    if constexpr (std::is_base_of_v<Injectable, T>)
      return static_cast<T*>(object);
    else
      return nullptr;
  }
  static Lifetime* lifetime([[maybe_unused]] void* object) {
    if constexpr (std::is_base_of_v<Lifetime, T>)
      return static_cast<T*>(object);
    else if constexpr (std::is_abstract_v<T>)  // the object behind the interface may have one
      return dynamic_cast<Lifetime*>(static_cast<T*>(object));
    else
      return nullptr;
  }
  static void destroy(void* object) { delete static_cast<T*>(object); }

  static constexpr Recipe recipe{&typeKey<T>, &typeid(T), Constructor::needs, maker(), &injectable,
                                 &lifetime,   &destroy};
};

template <class T, class As>
void* convert(void* object) {
  // Goes through T because As may lie at another address within the object, which a direct cast
  // from void* would miss.
  return static_cast<As*>(static_cast<T*>(object));
}

/// The plain values that a constructor asks for, kept where they can be pointed at.
template <class List>
struct Values;
template <class... Wanted>
struct Values<Types<Wanted...>> {
  // Arguments are converted to the wanted types here, so a literal passed for a std::string is
  // stored as a std::string before its place is taken.
  template <class... Given>
  explicit Values(Given&&... given) : kept(std::forward<Given>(given)...) {
    static_assert(sizeof...(Wanted) == sizeof...(Given), "The constructor asks for another number of plain values");
  }
  // The places point into this object, which must outlive their use. The closing null means that
  // data() has an element even without values.
  std::vector<void*> places() {
    return std::apply([](auto&... value) { return std::vector<void*>{addressOf(value)..., nullptr}; }, kept);
  }
  std::tuple<Wanted...> kept;
};
template <class T>
using ValuesOf = Values<typename ConstructorOf<T>::Type::GivenTypes>;

template <class As, class List>
struct FactoryFor;
template <class As, class... Args>
struct FactoryFor<As, Types<Args...>> {
  using Type = Factory<As, Args...>;
};

/// A function that stands in for a constructor.
using Maker = std::function<void*(Container&, void** given)>;

template <class Type>
struct MakerOf;
template <class Made, class... Args>
struct MakerOf<Factory<Made, Args...>> {
  template <class Function, std::size_t... i>
  static void* call(Function& make, Container& container, [[maybe_unused]] void** given, std::index_sequence<i...>) {
    auto&& made = make(container, static_cast<Args&&>(*static_cast<std::remove_reference_t<Args>*>(given[i]))...);
    using Result = decltype(made);
    using T = std::remove_reference_t<Made>;
    // The result is first converted to T and only then becomes a void*, since no base adjustment
    // is possible afterwards. Pointers and references pass on just an address; an owned result is
    // released, so the caller must take it over.
    if constexpr (std::is_pointer_v<std::remove_reference_t<Result>>) {
      T* found = made;
      return found;
    } else if constexpr (std::is_lvalue_reference_v<Result>) {
      T& found = made;
      return &found;
    } else {
      Owned<T> owned = std::move(made);
      return owned.release();
    }
  }
  template <class Function>
  static Maker wrap(Function make) {
    // A std::function must be copyable, so the wrapped function has to be as well.
    return [make = std::move(make)](Container& container, void** given) mutable {
      return call(make, container, given, std::index_sequence_for<Args...>());
    };
  }
};

}  // namespace ladle::detail
