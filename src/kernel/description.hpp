#pragma once
#include <compare>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>

/// For code that walks the tables which describe.hpp makes. Such code is compiled once and works for every type.
namespace ladle {

class JsonNode;
struct Description;

struct Field {
  std::string_view name;
  std::size_t offset = 0;
  const Description& (*type)() = nullptr;
};

/// All there is to know of a type. Members that don't concern its kind are empty.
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

  struct List {
    const Description& (*item)();
    std::size_t (*size)(const void* list);
    void* (*at)(const void* list, std::size_t index);
    /// Adds new items at the end or drops the last ones. Empty for arrays, whose size is fixed.
    void (*resize)(void* list, std::size_t size) = nullptr;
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
  /// Optionals have only change(), unique pointers only own(), shared ones share() and accept(), and own() where the
  /// object must know that it is shared. A missing object empties the pointer.
  struct Pointer {
    const Description& (*item)();
    void* (*get)(const void* pointer);
    void* (*change)(void* pointer, bool holdsOne) = nullptr;
    void (*own)(void* pointer, void* object) = nullptr;
    std::shared_ptr<void> (*share)(const void* pointer) = nullptr;
    void (*accept)(void* pointer, const std::shared_ptr<void>& object) = nullptr;
    /// The type that an object really has, and where it begins. Empty unless the item is polymorphic.
    const std::type_info& (*dynamic)(const void*& object) = nullptr;

    void clear(void* pointer) const;
    /// The table of an object that get() gave. Moves `object` to where it really begins; one of a class without a table
    /// passes for what the pointer declares.
    const Description& lookBehind(const void*& object) const;
    /// Puts a new object of the type there, which is the declared one or derives from it, and returns it. Empty when
    /// data can make none.
    void* renew(void* pointer, const Description& type) const;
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

  void* (*make)() = nullptr;  // both are empty where the class has no plain constructor
  void (*destroy)(void*) = nullptr;
  void (*assign)(void* to, const void* from) = nullptr;  // for what is copied as a whole
  bool (*equal)(const void*, const void*) = nullptr;
  std::partial_ordering (*order)(const void*, const void*) = nullptr;

  /// By the name in data, inherited ones included. Moves `record` to the part that the field's offset counts from.
  const Field* find(std::string_view name, void*& record) const;
  bool has(std::string_view field) const;
};

/// Integers and enums of any size. Writing saturates.
std::int64_t readInteger(const Description& type, const void* from);
void writeInteger(const Description& type, void* to, std::int64_t value);

/// The member's name, exactly as written; empty for a value that has none.
std::string_view enumName(const Description& type, std::int64_t value);
/// Takes a member's name (letter case counts), several joined by commas, or a number.
std::optional<std::int64_t> parseEnum(const Description& type, std::string_view text);

/// Makes `to` the same as `from`, down to its own copies of everything that `from` owns.
void copyFields(const Description& type, const void* from, void* to);

}  // namespace ladle
