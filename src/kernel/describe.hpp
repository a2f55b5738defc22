#pragma once
#include <compare>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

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

class JsonNode;
struct Description;

/// The one table of a type.
template <class T>
const Description& describe();

struct Field {
  std::string_view name;
  std::size_t offset = 0;
  const Description& (*type)() = nullptr;
};

/// What code that walks tables knows of a type. Members that don't concern its kind are empty.
struct Description {
  enum class Kind : std::uint8_t {
    Bool,
    Integer,
    Decimal,
    Text,
    Enum,
    Record,
    List,
    Set,
    Map,
    Pointer,    // owns one thing or none: optional, unique_ptr, shared_ptr
    Reference,  // looks at something that lives elsewhere
    Written,    // has a text form of its own
    Node,       // has a JSON form of its own
    Opaque,
  };

  /// Vectors and, where resize is empty, arrays.
  struct List {
    const Description& (*item)();
    std::size_t (*size)(const void* list);
    void* (*at)(const void* list, std::size_t index);
    void (*resize)(void* list, std::size_t size);
  };
  /// Keys are texts, integers or enums. Sets have no item.
  struct Map {
    const Description& (*key)();
    const Description& (*item)();
    void (*each)(const void* map, void* context, void (*visit)(void* context, const void* key, const void* item));
    void (*clear)(void* map);
    void* (*add)(void* map, const void* key);
    void (*remove)(void* map, const void* key);  // the one added last
  };
  struct Pointer {
    const Description& (*item)();
    void* (*get)(const void* pointer);
    void (*clear)(void* pointer);
    void* (*fill)(void* pointer) = nullptr;                // with a new one of the declared type, if that can be
    void (*adopt)(void* pointer, void* object) = nullptr;  // takes over an object of that type; empty for optionals
    /// The type that the object really has, and where it begins; empty unless the type is polymorphic.
    const std::type_info& (*dynamic)(const void*& object) = nullptr;
    std::shared_ptr<void> (*share)(const void* pointer) = nullptr;  // both for shared ones only
    void (*accept)(void* pointer, const std::shared_ptr<void>& object) = nullptr;
  };
  struct Reference {
    const std::type_info& (*target)();
    void* (*get)(const void* reference);
    void (*set)(void* reference, void* object);
  };
  struct Text {
    std::string (*write)(const void*);
    void (*read)(void*, std::string_view);  // throws when it is no such text
  };
  struct Node {
    void (*write)(const void*, JsonNode&);
    void (*read)(void*, const JsonNode&);  // throws when it is no such node
  };

  Kind kind = Kind::Opaque;
  bool isSigned = false;  // integers and enums
  std::uint32_t size = 0;
  const std::type_info* type = nullptr;

  std::span<const Field> fields;  // without those of the base
  const Description& (*base)() = nullptr;
  void* (*toBase)(void* record) = nullptr;
  void (*beforeWrite)(const void* record) = nullptr;
  void (*afterRead)(void* record) = nullptr;

  std::string_view enumNames;  // "Low, High"
  const void* enumValues = nullptr;

  const List* list = nullptr;
  const Map* map = nullptr;
  const Pointer* pointer = nullptr;
  const Reference* reference = nullptr;
  const Text* text = nullptr;
  const Node* node = nullptr;

  void* (*make)() = nullptr;  // empty where the class has no plain constructor
  void (*destroy)(void*) = nullptr;
  void (*assign)(void* to, const void* from) = nullptr;  // for what is copied as a whole
  bool (*equal)(const void*, const void*) = nullptr;
  std::partial_ordering (*order)(const void*, const void*) = nullptr;

  /// By the name in data, inherited ones included. Moves `record` to the part that the field's offset counts from.
  const Field* find(std::string_view name, void*& record) const;
  bool has(std::string_view field) const;
};

/// The member's name, exactly as written; empty for a value that has none.
template <class E>
  requires std::is_enum_v<E>
std::string_view enumName(E value);
/// Takes a member's name (letter case counts), several joined by commas, or a number.
template <class E>
  requires std::is_enum_v<E>
std::optional<E> parseEnum(std::string_view text);

/// Makes `to` the same as `from`, down to its own copies of everything that `from` owns.
template <class T>
void copyFields(const T& from, T& to);

/// Integers and enums of any size.
std::int64_t readInteger(const Description& type, const void* from);
/// Saturates.
void writeInteger(const Description& type, void* to, std::int64_t value);

/// To describe a type of somebody else: struct Describer<Size> : NumbersOf<Size, float> {};
template <class T>
struct Describer {
  static const Description& get();
};

namespace detail {

std::string_view enumName(const Description&, std::int64_t value);
std::optional<std::int64_t> parseEnum(const Description&, std::string_view text);
void copy(const Description&, const void* from, void* to);

/// Stands in the list of all described classes from the program's start.
struct KnownClass {
  explicit KnownClass(const Description& (*table)());
  const Description& (*table)();
  const KnownClass* next;
};

/// For types that may be saved without being the field of any class: naming this makes findClass() know them.
template <class T>
inline const KnownClass known{&describe<T>};

/// The friend of every described class.
struct Tables {
  template <class T>
  static constexpr bool has = requires { requires std::is_same_v<typename T::Described::Self, T>; };
  template <class T>
  static const Description& get() {
    return T::Described::table();
  }
};

template <class T>
struct Life {
  static void* make() { return new T(); }
  static void destroy(void* object) { delete static_cast<T*>(object); }
  static void assign(void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); }
  static bool equal(const void* a, const void* b) { return *static_cast<const T*>(a) == *static_cast<const T*>(b); }
  static std::partial_ordering order(const void* a, const void* b) {
    return *static_cast<const T*>(a) <=> *static_cast<const T*>(b);
  }
  static void beforeWrite(const void* record) { const_cast<T*>(static_cast<const T*>(record))->beforeWrite(); }
  static void afterRead(void* record) { static_cast<T*>(record)->afterRead(); }
};

template <class T>
constexpr Description plain(Description::Kind kind) {
  Description type;
  type.kind = kind;
  type.size = sizeof(T);
  type.type = &typeid(T);
  if constexpr (std::is_default_constructible_v<T>) type.make = &Life<T>::make;
  if constexpr (std::is_default_constructible_v<T> || std::is_move_constructible_v<T>) type.destroy = &Life<T>::destroy;
  return type;
}

template <class T>
constexpr void addComparison(Description& type) {
  if constexpr (requires(const T& a) {
                  { a == a } -> std::same_as<bool>;
                })
    type.equal = &Life<T>::equal;
  if constexpr (requires(const T& a) {
                  { a <=> a } -> std::convertible_to<std::partial_ordering>;
                })
    type.order = &Life<T>::order;
}

template <class T>
constexpr Description whole(Description::Kind kind) {
  Description type = plain<T>(kind);
  if constexpr (std::is_copy_assignable_v<T>) type.assign = &Life<T>::assign;
  return type;
}

template <class T>
concept HasText = requires(const T& object, std::string_view text) {
  { object.text() } -> std::convertible_to<std::string>;
  { T::parse(text) } -> std::same_as<T>;
};

template <class T>
struct TextOf {
  static std::string write(const void* object) { return std::string(static_cast<const T*>(object)->text()); }
  static void read(void* object, std::string_view text) { *static_cast<T*>(object) = T::parse(text); }
  static constexpr Description::Text access{&write, &read};
};

template <class T, class Base>
constexpr Description record(std::span<const Field> fields) {
  Description type = plain<T>(Description::Kind::Record);
  addComparison<T>(type);
  type.fields = fields;
  if constexpr (!std::is_void_v<Base>) {
    type.base = &describe<Base>;
    type.toBase = [](void* object) -> void* { return static_cast<Base*>(static_cast<T*>(object)); };
  }
  if constexpr (requires(T& object) { object.beforeWrite(); }) type.beforeWrite = &Life<T>::beforeWrite;
  if constexpr (requires(T& object) { object.afterRead(); }) type.afterRead = &Life<T>::afterRead;
  if constexpr (HasText<T>) type.text = &TextOf<T>::access;
  return type;
}

template <class E>
constexpr Description enumeration(std::string_view names, const E* values) {
  Description type = whole<E>(Description::Kind::Enum);
  addComparison<E>(type);
  type.isSigned = std::is_signed_v<std::underlying_type_t<E>>;
  type.enumNames = names;
  type.enumValues = values;
  return type;
}

/// Data has no use for the underscore behind a private member or behind a name that C++ keeps for itself.
constexpr std::string_view plainName(std::string_view member) {
  if (member.ends_with('_')) member.remove_suffix(1);
  return member;
}

template <class T>
concept HasNode = requires(const T& object, T& target, JsonNode& to, const JsonNode& from) {
  object.toNode(to);
  target.fromNode(from);
};
template <class T>
struct NodeOf {
  static void write(const void* object, JsonNode& node) { static_cast<const T*>(object)->toNode(node); }
  static void read(void* object, const JsonNode& node) { static_cast<T*>(object)->fromNode(node); }
  static constexpr Description::Node access{&write, &read};
};

template <class T>
concept OwningPointer = requires(T& pointer, typename T::element_type* object) {
  pointer.get();
  pointer.reset(object);
};
template <class T>
concept Optional = requires(T& optional) {
  optional.has_value();
  optional.emplace();
};
template <class T>
struct PointerTo {
  using Item = std::remove_const_t<std::remove_pointer_t<decltype(std::declval<T&>().operator->())>>;
  static T& at(void* pointer) { return *static_cast<T*>(pointer); }
  static void* get(const void* pointer) {
    auto& holder = *static_cast<const T*>(pointer);
    return holder ? const_cast<Item*>(holder.operator->()) : nullptr;
  }
  static void clear(void* pointer) { at(pointer).reset(); }
  static void* fill(void* pointer) {
    if constexpr (Optional<T>)
      at(pointer).emplace();
    else
      at(pointer).reset(new Item());
    return get(pointer);
  }
  static void adopt(void* pointer, void* object) { at(pointer).reset(static_cast<Item*>(object)); }
  static const std::type_info& dynamic(const void*& object) {
    auto& item = *static_cast<const Item*>(object);
    object = dynamic_cast<const void*>(&item);
    return typeid(item);
  }
  static std::shared_ptr<void> share(const void* pointer) {
    return std::const_pointer_cast<Item>(*static_cast<const T*>(pointer));
  }
  static void accept(void* pointer, const std::shared_ptr<void>& object) {
    at(pointer) = std::static_pointer_cast<Item>(object);
  }
  static constexpr Description::Pointer make() {
    Description::Pointer access{&describe<Item>, &get, &clear};
    if constexpr (std::is_default_constructible_v<Item>) access.fill = &fill;
    if constexpr (!Optional<T>) access.adopt = &adopt;
    if constexpr (std::is_polymorphic_v<Item> && !Optional<T>) access.dynamic = &dynamic;
    if constexpr (requires(T& pointer) { pointer.use_count(); }) {
      access.share = &share;
      access.accept = &accept;
    }
    return access;
  }
  static constexpr Description::Pointer access = make();
};

template <class T>
concept PairList = requires(T& list) {
  list.emplace_back();
  list.front().first;
  list.front().second;
};
template <class T>
concept KeyedSet = requires(T& set) {
  typename T::key_type;
  set.insert(*set.begin());
};
template <class T>
concept KeyedMap = KeyedSet<T> && requires { typename T::mapped_type; };
template <class T>
struct MapOf {
  static auto keyType() {
    if constexpr (PairList<T>)
      return std::type_identity<typename T::value_type::first_type>();
    else
      return std::type_identity<typename T::key_type>();
  }
  static auto itemType() {
    if constexpr (PairList<T>)
      return std::type_identity<typename T::value_type::second_type>();
    else if constexpr (KeyedMap<T>)
      return std::type_identity<typename T::mapped_type>();
    else
      return std::type_identity<void>();
  }
  using Key = typename decltype(keyType())::type;
  using Item = typename decltype(itemType())::type;
  static T& at(void* map) { return *static_cast<T*>(map); }
  static void each(const void* map, void* context, void (*visit)(void*, const void*, const void*)) {
    for (auto& entry : *static_cast<const T*>(map)) {
      if constexpr (std::is_void_v<Item>)
        visit(context, &entry, nullptr);
      else
        visit(context, &entry.first, &entry.second);
    }
  }
  static void clear(void* map) { at(map).clear(); }
  static void* add(void* map, const void* key) {
    auto& name = *static_cast<const Key*>(key);
    if constexpr (std::is_void_v<Item>)
      return at(map).insert(name), nullptr;
    else if constexpr (PairList<T>)
      return &at(map).emplace_back(name, Item()).second;
    else
      return &at(map)[name];
  }
  static void remove(void* map, const void* key) {
    if constexpr (PairList<T>)
      at(map).pop_back();
    else
      at(map).erase(*static_cast<const Key*>(key));
  }
  static constexpr const Description& (*item())() {
    if constexpr (std::is_void_v<Item>)
      return nullptr;
    else
      return &describe<Item>;
  }
  static constexpr Description::Map access{&describe<Key>, item(), &each, &clear, &add, &remove};
};

template <class T>
concept Numbers = requires(T& numbers) {  // as mathematical libraries make them
  typename T::value_type;
  T::length();
  numbers[0];
};
template <class T>
concept List = requires(T& list) {
  typename T::value_type;
  list.size();
  &list[0];
};
template <class T>
struct ListOf {
  using Item = std::remove_reference_t<decltype(std::declval<T&>()[0])>;
  static std::size_t size(const void* list) {
    if constexpr (Numbers<T>)
      return static_cast<std::size_t>(T::length());
    else
      return static_cast<const T*>(list)->size();
  }
  static void* at(const void* list, std::size_t index) {
    using Index = std::conditional_t<Numbers<T>, int, std::size_t>;
    return &(*static_cast<T*>(const_cast<void*>(list)))[static_cast<Index>(index)];
  }
  static void resize(void* list, std::size_t size) { static_cast<T*>(list)->resize(size); }
  static constexpr Description::List make() {
    Description::List access{&describe<Item>, &size, &at, nullptr};
    if constexpr (requires(T& list) { list.resize(1u); }) access.resize = &resize;
    return access;
  }
  static constexpr Description::List access = make();
};

/// Weak references of the kernel's kind: they can be set from a pointer but do not own.
template <class T>
struct ReferenceTo {
  static constexpr bool isOne = false;
};
template <template <class> class R, class T>
  requires(!OwningPointer<R<T>> && std::is_constructible_v<R<T>, T*> &&
           requires(const R<T>& reference) {
             { reference.get() } -> std::same_as<T*>;
           })
struct ReferenceTo<R<T>> {
  static constexpr bool isOne = true;
  static const std::type_info& target() { return typeid(T); }
  static void* get(const void* reference) {
    return const_cast<std::remove_const_t<T>*>(static_cast<const R<T>*>(reference)->get());
  }
  static void set(void* reference, void* object) { *static_cast<R<T>*>(reference) = R<T>(static_cast<T*>(object)); }
  static constexpr Description::Reference access{&target, &get, &set};
};

/// Things without content of their own: listeners, plain pointers, weak pointers.
template <class T>
concept Opaque = std::is_pointer_v<T> || requires { typename T::result_type; } || requires(T& weak) { weak.lock(); };

template <class T>
constexpr Description derive() {
  using Kind = Description::Kind;
  if constexpr (HasNode<T>) {
    auto type = whole<T>(Kind::Node);
    addComparison<T>(type);
    type.node = &NodeOf<T>::access;
    return type;
  } else if constexpr (HasText<T>) {
    auto type = whole<T>(Kind::Written);
    addComparison<T>(type);
    type.text = &TextOf<T>::access;
    return type;
  } else if constexpr (OwningPointer<T> || Optional<T>) {
    auto type = plain<T>(Kind::Pointer);
    type.pointer = &PointerTo<T>::access;
    return type;
  } else if constexpr (PairList<T> || KeyedSet<T>) {
    auto type = plain<T>(PairList<T> || KeyedMap<T> ? Kind::Map : Kind::Set);
    type.map = &MapOf<T>::access;
    return type;
  } else if constexpr (Numbers<T> || List<T>) {
    auto type = plain<T>(Kind::List);
    type.list = &ListOf<T>::access;
    return type;
  } else if constexpr (ReferenceTo<T>::isOne) {
    auto type = whole<T>(Kind::Reference);
    type.reference = &ReferenceTo<T>::access;
    return type;
  } else {
    static_assert(Opaque<T>, "This type is not described: it needs DESCRIBED and FIELDS, or a header is missing");
    return whole<T>(Kind::Opaque);
  }
}

template <class E>
concept NamedEnum = requires(E value) { describeEnum(value); };

}  // namespace detail

template <class T>
const Description& Describer<T>::get() {
  static constexpr Description table = detail::derive<T>();
  return table;
}

template <class T>
const Description& describe() {
  if constexpr (std::is_enum_v<T>) {
    static_assert(detail::NamedEnum<T>, "This enum has no ENUM(...) beside it");
    return describeEnum(T());
  } else if constexpr (detail::Tables::has<T>) {
    return detail::Tables::get<T>();
  } else {
    return Describer<T>::get();
  }
}

template <>
const Description& describe<bool>();
template <>
const Description& describe<char>();
template <>
const Description& describe<signed char>();
template <>
const Description& describe<unsigned char>();
template <>
const Description& describe<short>();
template <>
const Description& describe<unsigned short>();
template <>
const Description& describe<int>();
template <>
const Description& describe<unsigned>();
template <>
const Description& describe<long>();
template <>
const Description& describe<unsigned long>();
template <>
const Description& describe<long long>();
template <>
const Description& describe<unsigned long long>();
template <>
const Description& describe<float>();
template <>
const Description& describe<double>();
template <>
const Description& describe<std::string>();
template <>
const Description& describe<std::vector<bool>>();

template <class E>
  requires std::is_enum_v<E>
std::string_view enumName(E value) {
  return detail::enumName(describe<E>(), static_cast<std::int64_t>(value));
}

template <class E>
  requires std::is_enum_v<E>
std::optional<E> parseEnum(std::string_view text) {
  auto value = detail::parseEnum(describe<E>(), text);
  return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}

template <class T>
void copyFields(const T& from, T& to) {
  detail::copy(describe<T>(), &from, &to);
}

template <class T, class Number>
struct NumbersOf {
  static std::size_t size(const void*) { return sizeof(T) / sizeof(Number); }
  static void* at(const void* numbers, std::size_t index) {
    return const_cast<Number*>(static_cast<const Number*>(numbers) + index);
  }
  static const Description& get() {
    static constexpr Description::List access{&describe<Number>, &size, &at, nullptr};
    static constexpr Description table = [] {
      auto type = detail::plain<T>(Description::Kind::List);
      type.list = &access;
      return type;
    }();
    return table;
  }
};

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
      const ::ladle::detail::KnownClass T::Described::known {                      \
        &T::Described::table                                                       \
      };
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
