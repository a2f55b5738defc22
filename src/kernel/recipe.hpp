/*
 * Turns a class into a table of plain function pointers, so that code which knows no types can
 * construct, inspect and destroy its objects through void*. RecipeOf<T> fills one constant Recipe
 * per class, with the parameters that ConstructorOf finds. callMaker() does the same work as a
 * recipe's make() where a function supplies the object.
 */
#pragma once
#include <typeinfo>

#include "kernel/injectable.hpp"

/// What the container knows of the classes it makes.
namespace ladle::detail {

template <class T>
struct ConstructorOf {
  using Type = Parameters<void()>;
};
// A class that names no Injected signature is made without arguments.
template <class T>
  requires requires { typename T::Injected; }
struct ConstructorOf<T> {
  using Type = Parameters<typename T::Injected>;
};

/// What the container knows of a class.
struct Recipe {
  const TypeKey* key;
  const std::type_info* type;
  std::span<const Need> needs;
  void* (*make)(void** arguments);  // none where it cannot construct the class
  // Null where the class has no such base; lifetime() answers alike.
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
  static constexpr auto maker() -> void* (*)(void**) {
    // Decided while compiling: an abstract class gets a null maker, and so does one with neither
    // Injected nor a default constructor.
    if constexpr (!std::is_abstract_v<T> && (requires { typename T::Injected; } || std::is_default_constructible_v<T>))
      return &make;
    else
      return nullptr;
  }
  static Injectable* injectable([[maybe_unused]] void* object) {
    // The void* must have come from a T*. The cast goes through T because a base may lie at
    // another address than the object itself.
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

/// Calls a function that stands in for a constructor.
template <class Made, class... Args, class Maker, std::size_t... i>
void* callMaker(Maker& maker, Container& container, [[maybe_unused]] void** given, std::index_sequence<i...>) {
  // A maker that returns a reference lends an object that exists already, so only its address is
  // passed on. Each argument is cast to its declared kind: a parameter taken by value is moved
  // from, an lvalue reference stays one.
  if constexpr (std::is_reference_v<Made>) {
    Made made = maker(container, static_cast<Args&&>(*static_cast<std::remove_reference_t<Args>*>(given[i]))...);
    return addressOf(made);
  } else {
    Owned<Made> made = maker(container, static_cast<Args&&>(*static_cast<std::remove_reference_t<Args>*>(given[i]))...);
    return made.release();
  }
}

}  // namespace ladle::detail
