#pragma once
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "kernel/describe.hpp"
#include "kernel/value.hpp"

/// Classes by the names that data, saves, access rules and logs use. Every class has one, described or not: the name
/// that its folder gave itself, and its own. A folder says once, in one of its sources and inside its namespace:
///
///   CLASS_SPACE("World.BixWorld.Economy")
///
/// Classes of the ground itself have no such space: their full name is their simple one.
///
/// Buttons, clip events and graphs call methods by name. Those are listed in the class's source; private ones count:
///
///   METHODS(StoveView, Open, SetLevel)       // each takes nothing, or one thing that a Value converts to
namespace ladle {

/// One that data can call. The object is one of the class that lists the method.
struct Method {
  std::string_view name;
  void (*call)(void* object, const Value& argument);
  const Description& (*parameter)() = nullptr;  // absent when it takes nothing
};

/// A method of one object, found once and called often. Valid for as long as the object lives.
struct BoundMethod {
  void* object = nullptr;
  const Method* method = nullptr;
  explicit operator bool() const { return method; }
  /// Throws std::invalid_argument when the argument does not convert.
  void operator()(const Value& argument = {}) const { method->call(object, argument); }
};

struct Class {
  std::string fullName;    // "World.BixWorld.Economy.CurrencyController"
  std::string_view name;   // "CurrencyController"
  std::string_view space;  // "World.BixWorld.Economy"
  const std::type_info* type = nullptr;
  std::vector<const Class*> bases;           // public ones, interfaces included, in the order they were declared
  const Description* description = nullptr;  // where DESCRIBED
  std::span<const Method> methods;           // without inherited ones

  /// Whether it is or derives from a class of that simple or full name.
  bool is(std::string_view name) const;
  bool is(const Class& other) const;
};

/// Lives as long as the program. May be asked on any thread.
const Class& classOf(const std::type_info& type);
/// The object's own class, also when it is seen through a base.
template <class T>
const Class& classOf(const T& object) {
  return classOf(typeid(object));
}
template <class T>
const Class& classOf() {
  static const Class& found = classOf(typeid(T));
  return found;
}

/// The object's own or inherited method of that name; empty when there is none.
BoundMethod findMethod(void* object, const Class& type, std::string_view name);
template <class T>
BoundMethod findMethod(T& object, std::string_view name) {
  if constexpr (std::is_polymorphic_v<T>)
    return findMethod(dynamic_cast<void*>(&object), classOf(object), name);
  else
    return findMethod(&object, classOf<T>(), name);
}

/// A described class, or an enum or other type that described ones use, by its full name or by a simple name that only
/// one has. Absent when there is none.
const Class* findClass(std::string_view name);
/// A new object of the class of that name, as its base: makeNamed<Owned<Component>>("Table"). Empty when there is no
/// such class, it has another base, or it has no plain constructor.
template <class Owner>
Owner makeNamed(std::string_view name);
/// What is wrong with the descriptions in this program, in words: two classes of one name, or a described base that a
/// FIELDS should have named. A test of the whole game expects none.
std::vector<std::string> classFaults();

/// Where the part of an object begins that belongs to its base `to`; absent when it has no such public base.
void* castTo(void* object, const std::type_info& from, const std::type_info& to);

namespace detail {

void* makeNamed(std::string_view name, const std::type_info& base);

struct KnownSpace {
  KnownSpace(const std::type_info& inside, std::string_view text);
  const std::type_info& inside;
  std::string_view text;
  const KnownSpace* next;
};
struct KnownName {
  KnownName(const std::type_info& type, std::string_view text);
  const std::type_info& type;
  std::string_view text;
  const KnownName* next;
};

struct KnownMethods {
  KnownMethods(const std::type_info& type, std::span<const Method> methods);
  const std::type_info& type;
  std::span<const Method> methods;
  const KnownMethods* next;
};

template <class C, class R, class A>
std::remove_cvref_t<A> argumentOf(R (C::*)(A));
template <class C, class R, class A>
std::remove_cvref_t<A> argumentOf(R (C::*)(A) const);

template <class T, auto method>
constexpr Method methodOf(std::string_view name) {
  if constexpr (std::is_invocable_v<decltype(method), T&>) {
    return {name, [](void* object, const Value&) { static_cast<void>((static_cast<T*>(object)->*method)()); }};
  } else {
    using Argument = decltype(argumentOf(method));
    return {name,
            [](void* object, const Value& argument) {
              static_cast<void>((static_cast<T*>(object)->*method)(argument.to<Argument>()));
            },
            &describe<Argument>};
  }
}

}  // namespace detail

template <class Owner>
Owner makeNamed(std::string_view name) {
  using Base = typename Owner::element_type;
  return Owner(static_cast<Base*>(detail::makeNamed(name, typeid(Base))));
}

}  // namespace ladle

#define CLASS_SPACE(text)                                                               \
  namespace {                                                                           \
  struct SpaceOfThisFolder {};                                                          \
  const ::ladle::detail::KnownSpace spaceOfThisFolder{typeid(SpaceOfThisFolder), text}; \
  }

/// For a class whose full name does not follow from its place, in its source.
#define CLASS_NAME(T, text) static const ::ladle::detail::KnownName LADLE_JOIN(knownName, __COUNTER__){typeid(T), text};

#define METHODS(T, ...)                                                                \
  struct T::Described::Methods {                                                       \
    static constexpr ::ladle::Method list[] = {LADLE_EACH(LADLE_METHOD, __VA_ARGS__)}; \
    inline static const ::ladle::detail::KnownMethods known{typeid(Self), list};       \
  };
#define LADLE_METHOD(name) ::ladle::detail::methodOf<Self, &Self::name>(#name),
