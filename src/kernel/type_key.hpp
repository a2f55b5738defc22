#pragma once
#include <string_view>

namespace ladle {

/// Tells one type from another at run time, by its address, and names it in messages. The name follows the code:
/// whatever is saved or named by data uses a class's full text name instead.
struct TypeKey {
  std::string_view name;
  const TypeKey* plain;  // the same type without its const
};

namespace detail {
template <class T>
constexpr std::string_view codeName() {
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
inline constexpr TypeKey typeKey{detail::codeName<T>(), &typeKey<typename detail::Plain<T>::Type>};

}  // namespace ladle
