/*
 * Gives each kind of parameter two matching halves: a constexpr Need that says what to look for,
 * and a take() that turns the untyped pointer found for it back into the typed argument.
 * Parameters<void(P...)> lines these up for a whole signature. Its caller reads the needs, fills
 * an array of void* in the same order, and hands that to make() or inject(). The casts check
 * nothing at run time, so slot i must hold exactly what need i describes.
 */
#pragma once
#include <memory>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "kernel/injection/factory.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/type_key.hpp"

/// Turns declared parameters into plain tables, so that the container itself is no template.
namespace ladle::detail {

/// Tells a value's place, also behind a reference.
template <class T>
void* addressOf(T& value) {
  return const_cast<void*>(static_cast<const volatile void*>(std::addressof(value)));
}

/// How one parameter is asked for, and what the container hands over for it.
enum class Ask : unsigned char {
  One,    // the object
  All,    // a std::vector<void*> of objects
  Own,    // a new object
  Later,  // a Source
  Given,  // the value, where it was given
};

struct Need {
  const TypeKey* type = nullptr;
  std::string_view id;
  Ask ask = Ask::One;
  bool isOptional = false;
};

/// A plain value is given.
template <class P>
struct Parameter {
  using GivenTypes = Types<P>;
  static constexpr Need need{&typeKey<P>, {}, Ask::Given};
  static P take(void* value) {
    // A copyable value is copied, so its place can serve again. A move-only one is moved out and
    // can be taken just once.
    if constexpr (std::is_copy_constructible_v<P>)
      return *static_cast<const P*>(value);
    else
      return static_cast<P&&>(*static_cast<P*>(value));
  }
};
template <class P>
struct Parameter<Given<P>> {
  using GivenTypes = Types<P>;
  static constexpr Need need{&typeKey<std::remove_reference_t<P>>, {}, Ask::Given};
  // For Given<T&> the place is the object itself, for Given<T*> it is where the pointer is kept.
  static Given<P> take(void* value) { return {*static_cast<std::remove_reference_t<P>*>(value)}; }
};

struct Provided {
  using GivenTypes = Types<>;
};
template <class T>
struct Parameter<T&> : Provided {
  static constexpr Need need{&typeKey<T>, {}, Ask::One};
  static T& take(void* object) { return *static_cast<T*>(object); }
};
template <class T>
struct Parameter<T*> : Provided {
  static constexpr Need need{&typeKey<T>, {}, Ask::One, true};
  static T* take(void* object) { return static_cast<T*>(object); }
};
template <class T>
struct Parameter<std::vector<T*>> : Provided {
  // Casting from void* adjusts no address, so each pointer in the list must have been converted to
  // T beforehand.
  static constexpr Need need{&typeKey<T>, {}, Ask::All};
  static std::vector<T*> take(void* list) {
    std::vector<T*> all;
    for (void* object : *static_cast<std::vector<void*>*>(list)) all.push_back(static_cast<T*>(object));
    return all;
  }
};
template <class T>
struct Parameter<Owned<T>> : Provided {
  static constexpr Need need{&typeKey<T>, {}, Ask::Own};
  static Owned<T> take(void* object) { return Owned<T>(static_cast<T*>(object)); }
};
template <class T>
struct Parameter<Lazy<T>> : Provided {
  static constexpr Need need{&typeKey<T>, {}, Ask::Later};
  static Lazy<T> take(void* source) { return Lazy<T>(*static_cast<Source*>(source)); }
};
template <class T, class... Args>
struct Parameter<Factory<T, Args...>> : Provided {
  using Type = Factory<T, Args...>;
  // The key is the whole factory type, while Lazy<T> asks under T itself.
  static constexpr Need need{&typeKey<Type>, {}, Ask::Later};
  static Type take(void* source) { return Type(*static_cast<Source*>(source)); }
};
template <class P, Letters id>
struct Parameter<Named<P, id>> : Provided {
  // A named plain value is looked up instead of handed over: Named<int, "Id"> turns Given into
  // One.
  static constexpr Need need{Parameter<P>::need.type, id.text,
                             Parameter<P>::need.ask == Ask::Given ? Ask::One : Parameter<P>::need.ask,
                             Parameter<P>::need.isOptional};
  static Named<P, id> take(void* object) { return {Parameter<P>::take(object)}; }
};

template <class... Lists>
struct Join {
  using Type = Types<>;
};
template <class... A>
struct Join<Types<A...>> {
  using Type = Types<A...>;
};
// Merges two lists per step and keeps their order: int, nothing, float becomes Types<int, float>.
template <class... A, class... B, class... Rest>
struct Join<Types<A...>, Types<B...>, Rest...> : Join<Types<A..., B...>, Rest...> {};

template <class Signature>
struct Parameters;
template <class... P>
struct Parameters<void(P...)> {
  using GivenTypes = typename Join<typename Parameter<P>::GivenTypes...>::Type;
  using Indices = std::index_sequence_for<P...>;
  // The extra Need() keeps the array from having no elements when there are no parameters; the
  // span leaves it out.
  static constexpr Need all[] = {Parameter<P>::need..., Need()};
  static constexpr std::span<const Need> needs{all, sizeof...(P)};

  template <class T, std::size_t... i>
  static T* make([[maybe_unused]] void** arguments, std::index_sequence<i...>) {
    return new T(Parameter<P>::take(arguments[i])...);
  }
  template <class T, std::size_t... i>
  static void inject(T& object, [[maybe_unused]] void** arguments, std::index_sequence<i...>) {
    // The qualified call reaches this class's own Inject, even where a derived class hides it.
    object.T::Inject(Parameter<P>::take(arguments[i])...);
  }
};

}  // namespace ladle::detail
