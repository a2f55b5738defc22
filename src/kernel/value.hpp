#pragma once
#include <compare>
#include <concepts>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "kernel/describe.hpp"

namespace ladle {

/// One value of any described type, or none. Blackboards, graph ports, signal fields, state parameters and saved
/// variables pass it around. Numbers, texts and enums are copied; records are shared by all copies of the value.
///
///   Value level = 5;
///   level.get<int>();                                    // 5; any other type throws
///   Value::fromText(level.typeName(), level.text());     // the same again, as saves keep it: "System.Int32", "5"
class Value {
 public:
  Value() = default;
  Value(const char* text) : Value(std::string(text)) {}
  Value(std::string_view text) : Value(std::string(text)) {}
  template <class T>
    requires(!std::same_as<T, Value>)
  Value(T value);
  /// Shares the record. An absent one makes no value.
  template <class T>
  Value(std::shared_ptr<T> record);
  /// A copy of what a field holds. Only shared records stay shared.
  static Value copyOf(const Description& type, const void* from);
  /// Throws std::invalid_argument when there is no such type or the text is none of its texts.
  static Value fromText(std::string_view typeName, std::string_view text);
  static Value fromText(const Description& type, std::string_view text);

  bool isNull() const { return !type_; }
  explicit operator bool() const { return type_; }
  const Description* type() const { return type_; }
  /// "System.Int32", "World.BixWorld.Economy.Purse"; empty for no value.
  std::string_view typeName() const;
  /// The plain text of numbers, enums and whatever has a text form, the JSON text of the rest.
  std::string text() const;

  /// Of a record, by the name that data uses; absent when there is none of that name.
  std::optional<Value> field(std::string_view name) const;

  /// What it holds, if that is a T, derives from T, or is a weak reference to such an object that is still there.
  template <class T>
  T* find() const {
    return static_cast<T*>(const_cast<void*>(find(typeid(T))));
  }
  /// Throws std::invalid_argument when it is nothing of this very type.
  template <class T>
  const T& get() const {
    if (!type_ || *type_->type != typeid(T)) refuse(typeid(T));
    return *static_cast<const T*>(data());
  }
  /// Converts where that makes sense: between numbers (saturating), from a text, and to a text. Throws otherwise.
  template <class T>
  T to() const;
  void writeTo(const Description& type, void* to) const;

  /// Numbers compare by what they count, whatever their type. Records are equal when their type says so, or else when
  /// they are the same one.
  friend bool operator==(const Value& a, const Value& b);
  friend std::partial_ordering operator<=>(const Value& a, const Value& b);

  /// Whole numbers are an int in JSON, others a float. All else but texts and truth names its type.
  void toNode(JsonNode& node) const;
  void fromNode(const JsonNode& node);

 private:
  static std::shared_ptr<void> own(void* object, void (*destroy)(void*));
  static Value emptyOf(const Description& type);
  static bool isSmall(const Description& type);
  void* data() { return isSmall(*type_) ? small_ : content_.get(); }
  const void* data() const { return isSmall(*type_) ? small_ : content_.get(); }
  const void* find(const std::type_info& type) const;
  void writeToPointer(const Description& type, void* to) const;
  [[noreturn]] void refuse(const std::type_info& wanted) const;

  const Description* type_ = nullptr;
  alignas(std::int64_t) std::byte small_[sizeof(std::int64_t)]{};  // numbers, truth and enums
  std::shared_ptr<void> content_;
};

/// A record's field by the name that data uses; absent when there is none of that name.
std::optional<Value> getField(const Description& type, const void* record, std::string_view name);
template <class T>
std::optional<Value> getField(const T& record, std::string_view name) {
  return getField(describe<T>(), &record, name);
}

/// Converts like Value::to(). Throws std::invalid_argument when there is no such field or the value is none for it.
void setField(const Description& type, void* record, std::string_view name, const Value& value);
template <class T>
void setField(T& record, std::string_view name, const Value& value) {
  setField(describe<T>(), &record, name, value);
}

template <class T>
  requires(!std::same_as<T, Value>)
Value::Value(T value) : type_(&describe<T>()) {
  static_cast<void>(&detail::known<T>);
  if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
    new (small_) T(value);
  else
    content_ = own(new T(std::move(value)), &detail::Life<T>::destroy);
}

template <class T>
Value::Value(std::shared_ptr<T> record) : Value(copyOf(describe<std::shared_ptr<T>>(), &record)) {}

template <class T>
T Value::to() const {
  if constexpr (std::same_as<T, Value>) {
    return *this;
  } else {
    T result{};
    writeTo(describe<T>(), &result);
    return result;
  }
}

}  // namespace ladle
