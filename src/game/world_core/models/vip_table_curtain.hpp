#pragma once
#include <glm/vec3.hpp>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline shaders {

/// Lifts the cloth off what was just unlocked, and fades it out. Stands on the cloth's own object.
class VipTableCurtainShaderAnimator final : public Component {
 public:
  /// Ends when the cloth has gone. A second call begins again from the bottom.
  Task<> Animate();

 private:
  DESCRIBED(VipTableCurtainShaderAnimator);
  void created() override;

  float timeOffsetDuration = 1.1f, raiseHeight = 2;
  float alphaFade = 1, alphaFadeDuration = 0.6f, alphaFadeDelay = 0.35f;
  MeshView* cloth_ = nullptr;
  glm::vec3 initial_{0};
  Tween raising_, fading_;
};

}  // namespace ladle::world::inline shaders
