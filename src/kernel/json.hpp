#pragma once
#include <concepts>
#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "kernel/describe.hpp"

namespace ladle {

/// A JSON document, or a part of one, that remembers where it was written. Members stay in their order. Asking for what
/// is not there, or is of another kind, gives a null node or the value named for that case, so optional content is read
/// in one line.
class JsonNode {
 public:
  enum class Kind : std::uint8_t { Null, Bool, Number, Text, List, Object };

  /// Comments and a comma before a closing bracket are allowed. Throws JsonError when the text is no whole document;
  /// `file` is what messages call it.
  static JsonNode parse(std::string_view text, std::string_view file = {});

  JsonNode() = default;
  template <std::same_as<bool> Truth>
  JsonNode(Truth value) : kind_(Kind::Bool), text_(value ? "true" : "false") {}
  JsonNode(int value) : JsonNode(std::int64_t(value)) {}
  JsonNode(std::int64_t value);
  JsonNode(double value);
  JsonNode(std::string text) : kind_(Kind::Text), text_(std::move(text)) {}
  JsonNode(std::string_view text) : JsonNode(std::string(text)) {}
  JsonNode(const char* text) : JsonNode(std::string(text)) {}
  static JsonNode list() { return JsonNode(Kind::List); }
  static JsonNode object() { return JsonNode(Kind::Object); }

  Kind kind() const { return kind_; }
  bool isNull() const { return kind_ == Kind::Null; }

  bool truth(bool otherwise = false) const { return kind_ == Kind::Bool ? text_ == "true" : otherwise; }
  double number(double otherwise = 0) const;
  /// Saturates; absent for anything but a whole number.
  std::optional<std::int64_t> integer() const;
  std::string_view text(std::string_view otherwise = {}) const { return kind_ == Kind::Text ? text_ : otherwise; }
  /// A text, or a number as it was written.
  const std::string& written() const { return text_; }

  /// The items of a list or the members of an object.
  std::span<const JsonNode> items() const { return items_; }
  std::span<JsonNode> items() { return items_; }
  /// What an object's member is called.
  const std::string& name() const { return name_; }
  const JsonNode* find(std::string_view member) const;
  JsonNode* find(std::string_view member) { return const_cast<JsonNode*>(std::as_const(*this).find(member)); }
  const JsonNode& operator[](std::string_view member) const;

  /// For building documents; a null node turns into what it needs to be. set() replaces a member or adds it at the end.
  JsonNode& set(std::string_view member, JsonNode value);
  JsonNode& add(JsonNode item);
  void remove(std::string_view member);

  int line() const { return line_; }
  /// "assets/stove.json:12"
  std::string place() const;

  void toNode(JsonNode& to) const { to = *this; }
  void fromNode(const JsonNode& from) { *this = from; }

 private:
  friend class JsonBuilder;
  explicit JsonNode(Kind kind) : kind_(kind) {}

  Kind kind_ = Kind::Null;
  int line_ = 0;
  const std::string* file_ = nullptr;  // kept for as long as the program runs
  std::string name_, text_;
  std::vector<JsonNode> items_;
};

/// "assets/stove.json:12: what is wrong"
class JsonError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// One line for each: "assets/stove.json:12: recipes[2].level: a whole number expected, not a text".
using JsonProblems = std::vector<std::string>;

/// Names a record's class where its field could hold several: {"$type": "World.BixWorld.Kitchen.Soup", "litres": 2}
constexpr std::string_view jsonType = "$type";

enum class JsonStyle { Compact, Pretty };
/// Saves hold the numbers of enum members. Reading takes both.
enum class JsonEnums { Numbers, Names };

struct JsonReading {
  enum class Unknown { Skip, Report };
  /// Members that no field is called by.
  Unknown unknown = Unknown::Skip;
  /// Finds what a weak reference should look at and sets it. Throws when there is nothing. Without this function
  /// references stay as they are.
  std::function<void(const Description& type, void* reference, const JsonNode& node)> reference;
};

/// All fields in the order of their declaration, inherited ones first. Numbers read back as the same numbers.
template <class T>
std::string toJson(const T& record, JsonStyle style = JsonStyle::Compact, JsonEnums enums = JsonEnums::Numbers);

/// Reads onto what is there: fields that the text does not name stay as they are, records within records too; lists and
/// maps are replaced as a whole. What is wrong is left as it was (wrong items of a list are left out) and reported; the
/// rest is read all the same.
template <class T>
[[nodiscard]] JsonProblems fromJson(T& record, std::string_view text, std::string_view file = {},
                                    const JsonReading& how = {});
template <class T, std::same_as<JsonNode> Node>
[[nodiscard]] JsonProblems fromJson(T& record, const Node& node, const JsonReading& how = {});

/// Lays a variant over what it varies: objects are merged member by member, null removes a member, everything else is
/// replaced.
void mergeJson(JsonNode& base, const JsonNode& patch);

/// The same for code that knows a type only by its table.
std::string toJson(const Description& type, const void* from, JsonStyle style = JsonStyle::Compact,
                   JsonEnums enums = JsonEnums::Numbers);
[[nodiscard]] JsonProblems fromJson(const Description& type, void* to, const JsonNode& node,
                                    const JsonReading& how = {});
[[nodiscard]] JsonProblems fromJson(const Description& type, void* to, std::string_view text,
                                    std::string_view file = {}, const JsonReading& how = {});

template <class T>
std::string toJson(const T& record, JsonStyle style, JsonEnums enums) {
  return toJson(describe<T>(), &record, style, enums);
}
template <class T>
JsonProblems fromJson(T& record, std::string_view text, std::string_view file, const JsonReading& how) {
  return fromJson(describe<T>(), &record, text, file, how);
}
template <class T, std::same_as<JsonNode> Node>
JsonProblems fromJson(T& record, const Node& node, const JsonReading& how) {
  return fromJson(describe<T>(), &record, node, how);
}

}  // namespace ladle
