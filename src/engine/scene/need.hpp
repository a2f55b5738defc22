#pragma once
#include <string_view>

#include "engine/scene/object.hpp"
#include "kernel/type_key.hpp"

namespace ladle {

namespace detail {
[[noreturn]] void failNeed(const Object& object, std::string_view path, std::string_view type);
}

/// The component that content has to give an object. Where it has not, this throws and says what is missing where: the
/// hook, tap or task that wanted it ends, and the game goes on. What may be missing is asked for with get().
template <class T>
T& need(const Object& object) {
  if (T* found = object.get<T>()) return *found;
  detail::failNeed(object, "", typeKey<T>.name);
}
/// The same for a part of the object.
template <class T>
T& need(Object& object, std::string_view path) {
  if (Object* part = object.find(path))
    if (T* found = part->get<T>()) return *found;
  detail::failNeed(object, path, typeKey<T>.name);
}

}  // namespace ladle
