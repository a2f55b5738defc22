#include "foundation/scenes/animator_parameter_setter.hpp"

#include <algorithm>
#include <stdexcept>

#include "engine/motion/animator.hpp"
#include "kernel/text.hpp"

namespace ladle::zeph::inline util {

FIELDS(AnimatorParameterSetter::Override, parameter, boolValue, floatValue, intValue)
FIELDS(AnimatorParameterSetter, overrides)

void AnimatorParameterSetter::started() {
  auto* animator = object().get<Animator>();
  if (!animator || !animator->controller()) throw std::runtime_error("AnimatorParameterSetter");
  auto& parameters = animator->controller()->parameters;
  for (const Override& one : overrides) {
    auto found = std::ranges::find_if(
        parameters, [&](auto& parameter) { return std::int32_t(hashName(parameter.name)) == one.parameter; });
    if (found == parameters.end()) continue;
    switch (found->kind) {
      case AnimatorParameter::Kind::Float:
        animator->setFloat(found->name, one.floatValue);
        break;
      case AnimatorParameter::Kind::Integer:
        animator->setInteger(found->name, one.intValue);
        break;
      case AnimatorParameter::Kind::Bool:
        animator->setBool(found->name, one.boolValue);
        break;
      case AnimatorParameter::Kind::Trigger:
        break;
    }
  }
  destroy();
}

}  // namespace ladle::zeph::inline util
