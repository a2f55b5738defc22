#pragma once
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "kernel/describe.hpp"

/// Classes by the names that data, saves, access rules and logs use. Every class has one, described or not: the name
/// that its folder gave itself, and its own. A folder says once, in one of its sources and inside its namespace:
///
///   CLASS_SPACE("World.BixWorld.Economy")
///
/// Classes of the ground itself have no such space: their full name is their simple one.
namespace ladle {

struct Class {
  std::string fullName;    // "World.BixWorld.Economy.CurrencyController"
  std::string_view name;   // "CurrencyController"
  std::string_view space;  // "World.BixWorld.Economy"
  const std::type_info* type = nullptr;
  std::vector<const Class*> bases;           // public ones, interfaces included, in the order they were declared
  const Description* description = nullptr;  // where DESCRIBED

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

/// A described class, or an enum or other type that described ones use, by its full name or by a simple name that only
/// one has. Absent when there is none.
const Class* findClass(std::string_view name);
/// All that findClass() knows, by full name.
std::vector<const Class*> knownClasses();
/// What is wrong with the descriptions in this program, in words: two classes of one name, or a described base that a
/// FIELDS should have named. A test of the whole game expects none.
std::vector<std::string> classFaults();

/// Where the part of an object begins that belongs to its base `to`; absent when it has no such public base.
void* castTo(void* object, const std::type_info& from, const std::type_info& to);

namespace detail {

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

/// The table of the object that the pointer really holds, and where that object begins. An object of a class without a
/// table passes for what the pointer declares.
const Description& lookBehind(const Description::Pointer& pointer, const void*& object);

}  // namespace detail

}  // namespace ladle

#define CLASS_SPACE(text)                                                               \
  namespace {                                                                           \
  struct SpaceOfThisFolder {};                                                          \
  const ::ladle::detail::KnownSpace spaceOfThisFolder{typeid(SpaceOfThisFolder), text}; \
  }

/// For a class whose full name does not follow from its place, in its source.
#define CLASS_NAME(T, text) static const ::ladle::detail::KnownName LADLE_JOIN(knownName, __COUNTER__){typeid(T), text};
