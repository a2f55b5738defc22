#pragma once
#include <string>
#include <string_view>

#include "engine/scene/object.hpp"
#include "kernel/class.hpp"
#include "kernel/describe.hpp"

namespace ladle {

/// What data wants to happen at a click or a change: a method of whichever component on the target has it.
///
///   "call": {"target": "/", "method": "open", "with": 3}
///
/// Methods are listed in their class's source, see METHODS. A prefab that names none is told of when it is read.
struct Call {
  Ref<Object> target;
  std::string method;
  Value with;

  /// Passes `otherwise` where the data gives no value. Does nothing when nothing is to be called, or it has gone.
  void operator()(const Value& otherwise = {}) const;
  void afterRead() const;
  DESCRIBED(Call);
};

struct ComponentMethod {
  Component* component = nullptr;
  BoundMethod method;
  explicit operator bool() const { return component; }
};
/// Of the first component that has one of that name.
ComponentMethod findMethodOn(const Object& object, std::string_view name);

}  // namespace ladle
