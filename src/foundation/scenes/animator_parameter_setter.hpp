#pragma once
#include <cstdint>
#include <vector>

#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle::zeph::inline util {

/// Gives the animator beside it its first parameters, and goes.
class AnimatorParameterSetter final : public Component {
 public:
  /// The value of the parameter's own kind counts; triggers have none.
  struct Override {
    std::int32_t parameter = 0;  // hashName() of its name
    bool boolValue = false;
    float floatValue = 0;
    std::int32_t intValue = 0;
    DESCRIBED(Override);
  };
  std::vector<Override> overrides;

 private:
  DESCRIBED(AnimatorParameterSetter);
  void started() override;
};

}  // namespace ladle::zeph::inline util
