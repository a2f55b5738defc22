/*
 * Turns a C++ type into one constant Description at compile time: its kind, its size and pointers
 * to small static functions that take void*, cast it back to the real type and act on it.
 * describe() chooses the source: describeEnum() for enums, the class's own Described, or else
 * Describer, which inherits a table from TableOf. Tables name other types by the address of
 * describe(), not by their tables, so a type can contain itself and nothing is followed before a
 * walker calls it. An ability that the type lacks leaves its function pointer null, and walkers
 * have to test for that.
 */
#pragma once
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "kernel/description.hpp"

/// How describe.hpp makes a type's table. What is here is compiled again for every type, so it is kept small: no
/// lambdas, no traits that a plain expression can replace, and as few functions for each type as will do.
namespace ladle {

// Declared ahead of its body at the end, because the tables in between take the address of
// describe<Item>.
template <class T>
const Description& describe();

namespace detail {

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
  // A derived class inherits the name Described from its base, so Self is compared with T. If
  // GrandStove derives from Stove and has no DESCRIBED of its own, its Self is Stove and this is
  // false; otherwise it would pass with Stove's table and lose its own fields.
  template <class T>
  static constexpr bool has = requires { requires __is_same(typename T::Described::Self, T); };
  template <class T>
  static const Description& get() {
    return T::Described::table();
  }
};

// Members of a class template are compiled only when used, so Life<T> may exist for a T without ==
// or a default constructor. The functions below therefore test for the ability before they take an
// address. A cast from void* shifts nothing: each address passed in must be exactly where the T
// begins.
template <class T>
struct Life {
  static void* make() { return new T(); }
  static void destroy(void* object) { delete static_cast<T*>(object); }
  static void assign(void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); }
  static bool equal(const void* a, const void* b) { return *static_cast<const T*>(a) == *static_cast<const T*>(b); }
  static std::partial_ordering order(const void* a, const void* b) {
    return *static_cast<const T*>(a) <=> *static_cast<const T*>(b);
  }
  // The hook may change the record although writing takes it as const. A record whose hook does so
  // must not be an object that was itself declared const.
  static void beforeWrite(const void* record) { const_cast<T*>(static_cast<const T*>(record))->beforeWrite(); }
  static void afterRead(void* record) { static_cast<T*>(record)->afterRead(); }
};

template <class T>
constexpr Description plain(Description::Kind kind) {
  Description type;
  type.kind = kind;
  type.size = sizeof(T);
  type.type = &typeid(T);
  return type;
}

template <class T>
constexpr void addLife(Description& type) {
  // Both are set or neither is, so whoever finds make can also destroy. An abstract class, or one
  // whose default constructor is not public, gets none.
  if constexpr (requires { T(); }) {
    type.make = &Life<T>::make;
    type.destroy = &Life<T>::destroy;
  }
}

template <class T>
constexpr void addComparison(Description& type) {
  if constexpr (requires(const T& a) {
                  { a == a } -> std::same_as<bool>;
                })
    type.equal = &Life<T>::equal;
  // Strong and weak orderings convert to the partial one, so one signature serves all types. The
  // partial one is needed for decimals, where NaN is unordered.
  if constexpr (requires(const T& a) {
                  { a <=> a } -> std::convertible_to<std::partial_ordering>;
                })
    type.order = &Life<T>::order;
}

/// Of things that are copied and compared as a whole.
template <class T>
constexpr Description whole(Description::Kind kind) {
  Description type = plain<T>(kind);
  addLife<T>(type);
  addComparison<T>(type);
  // Independent of the other abilities: a type that can't be assigned still gets its table, with
  // assign left null.
  if constexpr (requires(T& to, const T& from) { to = from; }) type.assign = &Life<T>::assign;
  return type;
}

// Records

template <class T>
concept HasText = requires(const T& object, std::string_view text) {
  { object.text() } -> std::convertible_to<std::string>;
  { T::parse(text) } -> std::same_as<T>;
};
template <class T>
struct TextOf {
  static std::string write(const void* object) { return std::string(static_cast<const T*>(object)->text()); }
  // When parse() throws, the assignment has not begun and the object keeps its old value.
  static void read(void* object, std::string_view text) { *static_cast<T*>(object) = T::parse(text); }
  static constexpr Description::Text access{&write, &read};
};

template <class T, class Base>
void* toBase(void* object) {
  // A base need not begin where the derived object does, for instance when it is the second of two
  // bases. Field offsets count from the start of the class that lists them, so the address has to
  // be shifted before the base's fields are used.
  return static_cast<Base*>(static_cast<T*>(object));
}

// Records get no assign. A described class that also has text() and parse() stays a Record and
// merely gets the text access in addition.
template <class T, class Base>
constexpr Description record(std::span<const Field> fields) {
  Description type = plain<T>(Description::Kind::Record);
  addLife<T>(type);
  addComparison<T>(type);
  type.fields = fields;
  if constexpr (!std::is_void_v<Base>) {
    type.base = &describe<Base>;
    type.toBase = &toBase<T, Base>;
  }
  // Hooks are found by a call, so one inherited from the base counts too, and the tables of both
  // classes may then name the same hook.
  if constexpr (requires(T& object) { object.beforeWrite(); }) type.beforeWrite = &Life<T>::beforeWrite;
  if constexpr (requires(T& object) { object.afterRead(); }) type.afterRead = &Life<T>::afterRead;
  if constexpr (HasText<T>) type.text = &TextOf<T>::access;
  return type;
}

/// Data has no use for the underscore behind a private member or behind a name that C++ keeps for itself.
constexpr std::string_view plainName(std::string_view member) {
  // Takes off one underscore at most: "speed_" becomes "speed", but "speed__" becomes "speed_".
  if (member.ends_with('_')) member.remove_suffix(1);
  return member;
}

template <class E>
constexpr Description enumeration(std::string_view names, const E* values) {
  Description type = plain<E>(Description::Kind::Enum);
  // With an unsigned underlying type, -1 wraps to the largest value, such as 255 for one byte, and
  // the comparison is false.
  type.isSigned = E(-1) < E(0);
  // Names and values are matched by position: in "Low, High" the second name belongs to values[1].
  // No count is stored, so the number of values has to come from the names.
  type.enumNames = names;
  type.enumValues = values;
  return type;
}

// Lists

template <class T>
constexpr Description listTable(const Description::List& access) {
  Description type = plain<T>(Description::Kind::List);
  addLife<T>(type);
  // Only the address is kept, so the access must be a static object that lives as long as the
  // table.
  type.list = &access;
  return type;
}

// std::vector<bool> has no data() that gives out items, so it can't go this way; describe() is
// specialised for it at the end.
template <class T>
struct VectorOf {
  using Vector = std::vector<T>;
  static std::size_t size(const void* list) { return static_cast<const Vector*>(list)->size(); }
  // The index must be below size(). The address holds only until the list grows or drops that
  // item.
  static void* at(const void* list, std::size_t index) {
    return const_cast<T*>(static_cast<const Vector*>(list)->data() + index);
  }
  /// What std::vector::resize() does, for less compile time.
  static void resize(void* list, std::size_t size) {
    auto& vector = *static_cast<Vector*>(list);
    if (size > vector.size()) {
      // Growing from 2 to 5 makes five default items, moves the two old ones over the first two
      // and swaps the buffers. Items thus need a default constructor, and all earlier addresses of
      // items become invalid. There is no spare capacity, so each further growth moves everything
      // again.
      Vector larger(size);
      for (std::size_t i = 0; i < vector.size(); ++i) larger[i] = static_cast<T&&>(vector[i]);
      larger.swap(vector);
    }
    while (vector.size() > size) vector.pop_back();
  }
  static constexpr Description::List access{&describe<T>, &size, &at, &resize};
  static constexpr Description table = listTable<Vector>(access);
};

/// Vectors, quaternions and matrices as mathematical libraries make them.
template <class T>
concept Numbers = requires(T& numbers) {
  // length() must be callable without an object. That keeps out std::string, whose length() is an
  // ordinary member.
  typename T::value_type;
  T::length();
  numbers[0];
};
/// Arrays, and lists of other libraries.
template <class T>
concept List = requires(T& list) {
  typename T::value_type;
  list.size();
  list[0];
};
// Item comes from what [] returns, not from value_type. For glm::mat4 these differ: value_type is
// float, but [] gives a column, so the table shows four items of type vec4.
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
    // Constness is dropped first so that the [] which returns a changeable reference is chosen;
    // its address is what gets handed out.
    auto& items = *static_cast<T*>(const_cast<void*>(list));
    if constexpr (Numbers<T>)
      return &items[static_cast<decltype(T::length())>(index)];
    else
      return &items[index];
  }
  static void resize(void* list, std::size_t size) { static_cast<T*>(list)->resize(size); }
  static constexpr Description::List make() {
    Description::List access{&describe<Item>, &size, &at};
    // std::array and glm's vectors have no resize(), so theirs stays null, which tells walkers
    // that the size is fixed.
    if constexpr (requires(T& list) { list.resize(1u); }) access.resize = &resize;
    return access;
  }
  static constexpr Description::List access = make();
  static constexpr Description table = listTable<T>(access);
};

// Maps and sets

template <class T>
concept KeyedSet = requires { typename T::key_type; };
template <class T>
concept KeyedMap = KeyedSet<T> && requires { typename T::mapped_type; };

/// What entries of the three kinds of containers consist of.
template <class T>
struct EntryOf {
  using Key = typename T::key_type;
  using Item = void;
};
template <KeyedMap T>
struct EntryOf<T> {
  using Key = typename T::key_type;
  using Item = typename T::mapped_type;
};
// A vector has no key_type, so its key and item are taken from the pair.
template <class First, class Second>
struct EntryOf<std::vector<std::pair<First, Second>>> {
  using Key = First;
  using Item = Second;
};

template <class T>
struct MapOf {
  using Key = typename EntryOf<T>::Key;
  using Item = typename EntryOf<T>::Item;
  static constexpr bool isSet = std::is_void_v<Item>;
  // Neither the standard sets nor the maps have pop_back(), so this singles out the vector of
  // pairs.
  static constexpr bool isVector = requires(T& map) { map.pop_back(); };

  static T& at(void* map) { return *static_cast<T*>(map); }
  // For a set the visitor gets a null item. It must not add or remove entries, since the loop's
  // iterators are in use.
  static void each(const void* map, void* context, void (*visit)(void*, const void*, const void*)) {
    for (auto& entry : *static_cast<const T*>(map)) {
      if constexpr (isSet)
        visit(context, &entry, nullptr);
      else
        visit(context, &entry.first, &entry.second);
    }
  }
  static void clear(void* map) { at(map).clear(); }
  // Returns where the new item is to be filled in, or null for a set. Adding "salt" twice gives a
  // map one entry and returns the existing item the second time, while a vector gets two entries.
  // A vector's item may move at the next add().
  static void* add(void* map, const void* key) {
    auto& name = *static_cast<const Key*>(key);
    if constexpr (isSet)
      return at(map).insert(name), nullptr;
    else if constexpr (isVector)
      return &at(map).emplace_back(name, Item()).second;
    else
      return &at(map)[name];
  }
  // Takes back the latest add(). A vector ignores the key and drops its last entry, so it must not
  // be empty; sets and maps erase by key, which also removes an entry that was there before that
  // add().
  static void remove(void* map, const void* key) {
    if constexpr (isVector)
      at(map).pop_back();
    else
      at(map).erase(*static_cast<const Key*>(key));
  }
  static constexpr const Description& (*item())() {
    if constexpr (isSet)
      return nullptr;
    else
      return &describe<Item>;
  }
  static constexpr Description::Map access{&describe<Key>, item(), &each, &clear, &add, &remove};
  static constexpr Description table = [] {
    Description type = plain<T>(isSet ? Description::Kind::Set : Description::Kind::Map);
    addLife<T>(type);
    type.map = &access;
    return type;
  }();
};

// Pointers

template <class Item>
const std::type_info& dynamicType(const void*& object) {
  // The object must not be null. The reference keeps the old address, so typeid still works after
  // `object` has been moved.
  auto& item = *static_cast<const Item*>(object);
  // Gives the start of the complete object. If Item is a base that lies 16 bytes into it, the
  // address moves back by 16.
  object = dynamic_cast<const void*>(&item);
  return typeid(item);
}

template <class T, class Item>
constexpr Description pointerTable(const Description::Pointer& access) {
  Description type = plain<T>(Description::Kind::Pointer);
  type.pointer = &access;
  return type;
}

template <class T>
struct SharedTo {
  using Pointer = std::shared_ptr<T>;
  using Item = std::remove_const_t<T>;
  static void* get(const void* pointer) { return const_cast<Item*>(static_cast<const Pointer*>(pointer)->get()); }
  static std::shared_ptr<void> share(const void* pointer) {
    // Shares ownership with the original but points to the address without const, since a shared
    // pointer to const would not convert to one to void.
    return std::shared_ptr<void>(*static_cast<const Pointer*>(pointer), get(pointer));
  }
  static void accept(void* pointer, const std::shared_ptr<void>& object) {
    // The new pointer shares the count and the deleter of `object`, whose address must be that of
    // the Item. The old object is released only after the swap, when the temporary ends.
    Pointer(object, static_cast<Item*>(object.get())).swap(*static_cast<Pointer*>(pointer));
  }
  // Taking a typed plain pointer is what makes std::shared_ptr fill in the object's
  // weak_from_this(); accept() does not do that. The object must come from new, and it is deleted
  // as an Item, so a derived one needs a virtual destructor.
  static void own(void* pointer, void* object) { static_cast<Pointer*>(pointer)->reset(static_cast<Item*>(object)); }
  static constexpr Description::Pointer make() {
    Description::Pointer access{&describe<Item>, &get};
    access.share = &share;
    access.accept = &accept;
    if constexpr (requires(Item& item) { item.weak_from_this(); }) access.own = &own;
    if constexpr (std::is_polymorphic_v<Item>) access.dynamic = &dynamicType<Item>;
    return access;
  }
  static constexpr Description::Pointer access = make();
  static constexpr Description table = pointerTable<Pointer, Item>(access);
};

template <class Pointer>
struct UniqueTo {
  using Item = std::remove_const_t<typename Pointer::element_type>;
  static void* get(const void* pointer) { return const_cast<Item*>(static_cast<const Pointer*>(pointer)->get()); }
  // Releases the former object through the pointer's own deleter, which must also suit the new
  // one.
  static void own(void* pointer, void* object) { static_cast<Pointer*>(pointer)->reset(static_cast<Item*>(object)); }
  static constexpr Description::Pointer make() {
    Description::Pointer access{&describe<Item>, &get};
    access.own = &own;
    if constexpr (std::is_polymorphic_v<Item>) access.dynamic = &dynamicType<Item>;
    return access;
  }
  static constexpr Description::Pointer access = make();
  static constexpr Description table = pointerTable<Pointer, Item>(access);
};

template <class Item>
struct OptionalOf {
  using Optional = std::optional<Item>;
  static void* get(const void* optional) {
    auto& held = *static_cast<const Optional*>(optional);
    return held ? const_cast<Item*>(&*held) : nullptr;
  }
  // Asking for a value always makes a fresh default one, even when one is held already, and what
  // was held is destroyed.
  static void* change(void* optional, bool holdsOne) {
    auto& held = *static_cast<Optional*>(optional);
    if (holdsOne) return &held.emplace();
    held.reset();
    return nullptr;
  }
  static constexpr Description::Pointer access{&describe<Item>, &get, &change};
  static constexpr Description table = pointerTable<Optional, Item>(access);
};

// Everything else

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

/// Weak references of the kernel's kind: made from a pointer, but not owning.
template <class T>
struct ReferenceTo {
  static constexpr bool isOne = false;
};
// Recognised by shape: get() returns T* and the reference can be made from a T*. std::weak_ptr has
// no get() and ends up as Opaque.
template <template <class> class R, class T>
  requires requires(const R<T>& reference, T* object) {
    { reference.get() } -> std::same_as<T*>;
    R<T>(object);
  }
struct ReferenceTo<R<T>> {
  static constexpr bool isOne = true;
  // The target is named by its typeid and not by describe(), so a class without a table can be
  // referred to as well.
  static const std::type_info& target() { return typeid(T); }
  static void* get(const void* reference) {
    return const_cast<std::remove_const_t<T>*>(static_cast<const R<T>*>(reference)->get());
  }
  static void set(void* reference, void* object) { *static_cast<R<T>*>(reference) = R<T>(static_cast<T*>(object)); }
  static constexpr Description::Reference access{&target, &get, &set};
};

/// Things without content of their own: plain pointers, listeners, weak pointers.
template <class T>
concept Opaque = std::is_pointer_v<T> || requires { typename T::result_type; } || requires(T& weak) { weak.lock(); };

template <class T>
constexpr Description derive() {
  using Kind = Description::Kind;
  // The first match wins. A type's own JSON form goes before its text form, and both before its
  // shape as a container.
  if constexpr (HasNode<T>) {
    auto type = whole<T>(Kind::Node);
    type.node = &NodeOf<T>::access;
    return type;
  } else if constexpr (HasText<T>) {
    auto type = whole<T>(Kind::Written);
    type.text = &TextOf<T>::access;
    return type;
  } else if constexpr (KeyedSet<T>) {
    // Must be asked before List: a std::map<int, T> also has value_type, size() and [0], and would
    // pass for a list.
    return MapOf<T>::table;
  } else if constexpr (Numbers<T> || List<T>) {
    return ListOf<T>::table;
  } else if constexpr (ReferenceTo<T>::isOne) {
    auto type = whole<T>(Kind::Reference);
    type.reference = &ReferenceTo<T>::access;
    return type;
  } else {
    // Plain pointers pass, as do std::function by its result_type and std::weak_ptr by lock().
    // Everything else stops the build here.
    static_assert(Opaque<T>, "This type is not described: it needs DESCRIBED and FIELDS, or a header is missing");
    return whole<T>(Kind::Opaque);
  }
}

/// Where a type's table stands. The common ones are found without trying all others first.
template <class T>
struct TableOf {
  static constexpr Description table = derive<T>();
};
template <class T>
struct TableOf<std::vector<T>> : VectorOf<T> {};
// More specialised than the one for vectors, so the compiler prefers it and such a vector is
// walked as a map.
template <class First, class Second>
struct TableOf<std::vector<std::pair<First, Second>>> : MapOf<std::vector<std::pair<First, Second>>> {};
template <class T>
struct TableOf<std::shared_ptr<T>> : SharedTo<T> {};
template <class T, class Deleter>
struct TableOf<std::unique_ptr<T, Deleter>> : UniqueTo<std::unique_ptr<T, Deleter>> {};
template <class T>
struct TableOf<std::optional<T>> : OptionalOf<T> {};

// describeEnum() is found through the namespace of the enum, or as a friend in the class around
// it. ENUM placed elsewhere is not seen.
template <class E>
concept NamedEnum = requires(E value) { describeEnum(value); };

}  // namespace detail

/// To describe a type of somebody else: struct Describer<Size> : NumbersOf<Size, float> {};
template <class T>
struct Describer : detail::TableOf<T> {};

/// A struct that is nothing but so many numbers.
template <class T, class Number>
struct NumbersOf {
  // A struct of two floats gives 8 / 4 = 2 items. This holds only if T has no padding and no
  // members of another type.
  static std::size_t size(const void*) { return sizeof(T) / sizeof(Number); }
  static void* at(const void* numbers, std::size_t index) {
    return const_cast<Number*>(static_cast<const Number*>(numbers) + index);
  }
  static constexpr Description::List access{&describe<Number>, &size, &at};
  static constexpr Description table = detail::listTable<T>(access);
};

template <class T>
const Description& describe() {
  if constexpr (__is_enum(T)) {
    static_assert(detail::NamedEnum<T>, "This enum has no ENUM(...) beside it");
    // The value is of no account; its type selects the overload.
    return describeEnum(T());
  } else if constexpr (detail::Tables::has<T>) {
    return detail::Tables::get<T>();
  } else {
    // A Describer specialised for T must be visible wherever describe<T>() is used, or sources
    // would disagree about the table.
    return Describer<T>::table;
  }
}

// Declared without a body, so these tables are not made again in every source that names them.
// Without its own line, std::string would pass for a List of characters.
#define LADLE_BASIC(T) \
  template <>          \
  const Description& describe<T>();
// All the standard widths are listed because long and long long are distinct types even where
// their size is equal; std::size_t and std::int64_t are covered whichever one they stand for.
LADLE_BASIC(bool)
LADLE_BASIC(char)
LADLE_BASIC(signed char)
LADLE_BASIC(unsigned char)
LADLE_BASIC(short)
LADLE_BASIC(unsigned short)
LADLE_BASIC(int)
LADLE_BASIC(unsigned)
LADLE_BASIC(long)
LADLE_BASIC(unsigned long)
LADLE_BASIC(long long)
LADLE_BASIC(unsigned long long)
LADLE_BASIC(float)
LADLE_BASIC(double)
LADLE_BASIC(std::string)
LADLE_BASIC(std::vector<bool>)
LADLE_BASIC(std::vector<int>)
LADLE_BASIC(std::vector<float>)
LADLE_BASIC(std::vector<std::string>)
#undef LADLE_BASIC

}  // namespace ladle
