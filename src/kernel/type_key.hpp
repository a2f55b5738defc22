#pragma once
#include <string_view>
#include <typeinfo>

namespace ladle {

/// Tells one type from another at run time, by its address. It works for types that are only declared so far.
struct TypeKey {
  std::string_view name;         // for messages; data uses a class's full text name instead
  const TypeKey* plain;          // the same type without its const
  const std::type_info* toType;  // of a pointer to it

  /// What the type_info of the type itself is called.
  std::string_view code() const { return toType->name() + 1; }
};

namespace detail {
template <class T>
constexpr std::string_view nameInCode() {
  std::string_view text = __PRETTY_FUNCTION__;
  text.remove_prefix(text.find("T = ") + 4);
  return text.substr(0, text.size() - 1);
}
template <class T>
struct Plain {
  using Type = T;
};
template <class T>
struct Plain<const T> {
  using Type = T;
};
}  // namespace detail

/// A list of types, to be named in one word.
template <class... T>
struct Types {};

template <class T>
inline constexpr TypeKey typeKey{detail::nameInCode<T>(), &typeKey<typename detail::Plain<T>::Type>, &typeid(T*)};

}  // namespace ladle
