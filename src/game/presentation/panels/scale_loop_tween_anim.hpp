/*
 * Holds the settings and the running tween of a scale animation that one call starts and another
 * stops, on whichever object Target() picks.
 */
#pragma once
#include <glm/vec3.hpp>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// Lets its object, or another, grow and shrink without end.
class ScaleLoopTweenAnim final : public Component {
 public:
  void StartAnimation();
  void StopAnimation();

 private:
  DESCRIBED(ScaleLoopTweenAnim);
  Object& Target() const { return animationTarget_ ? *animationTarget_ : object(); }

  // While this is empty, Target() falls back to the component's own object.
  Ref<Object> animationTarget_;
  // One number fills all three axes.
  glm::vec3 targetEnlargedScale_{1.08f};
  float singleEnlargeDuration_ = 0.6f;
  Ease ease_ = Ease::InOutSine;
  glm::vec3 initialScale_{1};
  Tween loop_;
};

}  // namespace ladle::world::inline ui
