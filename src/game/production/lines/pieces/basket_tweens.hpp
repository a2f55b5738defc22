#pragma once
#include <glm/vec3.hpp>

#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// A punch of the scale that can be awaited.
class ProductlineBranchItemUnlockTween final : public Component {
 public:
  /// One that is under way ends first.
  Completion<> PlayAnim();

 private:
  DESCRIBED(ProductlineBranchItemUnlockTween);
  glm::vec3 punch_{0.2f};
  float duration_ = 0.4f, elasticity_ = 1;
  int vibrato_ = 10;
  Ref<Object> targetTransform_;  // none: its own object
  Tween running_;
};

/// Gives way under a tap, and comes back.
class ProductStockIconButtonTween final : public Component {
 public:
  /// Ignored while it plays.
  void PlayButtonClick();

 private:
  DESCRIBED(ProductStockIconButtonTween);
  Ref<Object> buttonPivot_;
  float clickDuration_ = 0.1f;
  glm::vec3 clickedDownScale_{0.9f};
  Ease clickDownEase_ = Ease::OutQuad, clickUpEase_ = Ease::OutBack;
  Tween running_;
};

}  // namespace ladle::world
