#pragma once
#include <optional>
#include <string_view>

#include "kernel/describe_types.hpp"
#include "kernel/each.hpp"

/// Every type that data names is described once, in one table. JSON, deep copies, prefab fields, signal fields read by
/// name and enum names all walk these tables, with code that is compiled once.
///
///   struct Stove {
///     int level = 1;
///     std::vector<std::string> recipes;
///     DESCRIBED(Stove);                 // in the class; private members can be described too
///   };
///   FIELDS(Stove, level, recipes)       // in its source; FIELDS_OF(GrandStove, Stove, ...) continues a described base
///
///   enum class Heat { Low, High };
///   ENUM(Heat, Low, High)               // right beside the enum, in the same namespace
///
/// A field `speed_` is called "speed" in data; another name is given as (speed_, "cooking speed"). Known kinds of
/// fields: numbers, truth, texts, enums, described records, vectors, arrays, sets, maps, pairs in a vector (a map in
/// order of insertion), optional, owning pointers to records (also to derived ones), vectors of numbers such as
/// glm::vec3, Value, JsonNode, and any type with the members
///   std::string text() const;  static T parse(std::string_view);       // its own text form; parse() throws
/// or toNode(JsonNode&) const and fromNode(const JsonNode&), its own JSON. Plain pointers and weak references are shown
/// by their type's name. Anything else does not compile, so nothing that should be saved is forgotten silently.
///
/// A record may have the public hooks beforeWrite() and afterRead(). Copying a record calls both.
namespace ladle {

/// The one table of a type.
template <class T>
const Description& describe();

/// The member's name, exactly as written; empty for a value that has none.
template <class E>
  requires std::is_enum_v<E>
std::string_view enumName(E value) {
  return enumName(describe<E>(), static_cast<std::int64_t>(value));
}

/// Takes a member's name (letter case counts), several joined by commas, or a number.
template <class E>
  requires std::is_enum_v<E>
std::optional<E> parseEnum(std::string_view text) {
  auto value = parseEnum(describe<E>(), text);
  return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}

/// Makes `to` the same as `from`, down to its own copies of everything that `from` owns.
template <class T>
void copyFields(const T& from, T& to) {
  copyFields(describe<T>(), &from, &to);
}

}  // namespace ladle

/// In a class or struct; the access of what follows stays as it was.
#define DESCRIBED(T)                                \
  friend struct ::ladle::detail::Tables;            \
  struct Described {                                \
    using Self = T;                                 \
    static const ::ladle::Description& table();     \
    static const ::ladle::detail::KnownClass known; \
    struct Methods;                                 \
  }

/// In the class's source, outside of any function.
#define FIELDS(T, ...) LADLE_FIELDS(T, void, __VA_ARGS__)
/// For a class whose base is described too; the base's fields come first.
#define FIELDS_OF(T, Base, ...) LADLE_FIELDS(T, Base, __VA_ARGS__)

/// For class templates: both in one, in the class. Data does not find such a class by its name.
#define DESCRIBED_TEMPLATE(T, ...)                                            \
  friend struct ::ladle::detail::Tables;                                      \
  struct Described {                                                          \
    using Self = T;                                                           \
    static const ::ladle::Description& table() LADLE_TABLE(void, __VA_ARGS__) \
  }

/// Beside the enum. For one inside a class, also in the class: friend ENUM(State, Idle, Busy)
#define ENUM(E, ...)                                                                                  \
  inline const ::ladle::Description& describeEnum(E) {                                                \
    using enum E;                                                                                     \
    static constexpr E values[] = {__VA_ARGS__};                                                      \
    static constexpr ::ladle::Description table = ::ladle::detail::enumeration(#__VA_ARGS__, values); \
    return table;                                                                                     \
  }

#define LADLE_FIELDS(T, Base, ...)                                                 \
  const ::ladle::Description& T::Described::table() LADLE_TABLE(Base, __VA_ARGS__) \
      const ::ladle::detail::KnownClass T::Described::known(&T::Described::table);
#define LADLE_TABLE(Base, ...)                                                           \
  {                                                                                      \
    static constexpr ::ladle::Field fields[] = {LADLE_EACH(LADLE_FIELD, __VA_ARGS__){}}; \
    static constexpr ::ladle::Description table =                                        \
        ::ladle::detail::record<Self, Base>({fields, std::size(fields) - 1});            \
    return table;                                                                        \
  }
// A field is written `name` or `(name, "its name in data")`.
#define LADLE_FIELD(field) LADLE_JOIN(LADLE_FIELD_, LADLE_SECOND(LADLE_PAIR field, PLAIN, ))(field)
#define LADLE_FIELD_PLAIN(field) LADLE_FIELD_AS(field, ::ladle::detail::plainName(#field))
#define LADLE_FIELD_PAIR(field) LADLE_FIELD_AS field
#define LADLE_FIELD_AS(field, name) \
  ::ladle::Field{name, offsetof(Self, field), &::ladle::describe<std::remove_cv_t<decltype(Self::field)>>},
#define LADLE_PAIR(...) , PAIR
#define LADLE_SECOND(...) LADLE_SECOND_(__VA_ARGS__)
#define LADLE_SECOND_(a, b, ...) b
#define LADLE_JOIN(a, b) LADLE_JOIN_(a, b)
#define LADLE_JOIN_(a, b) a##b
