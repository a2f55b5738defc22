#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/motion/ease.hpp"
#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// One ingredient of a recipe or a delivery, on a ground that tells whether it is there.
class IngredientUI final : public Component {
 public:
  void SetVisible(bool isVisible);
  void SetActive(bool isValid);
  void CloseBackground();
  void SetIcon(std::string icon);
  /// Shows that this one is what lacks.
  void ActivateCantUnlockAnimation();

 private:
  DESCRIBED(IngredientUI);
  Ref<zeph::AssetIcon> icon_;
  Ref<Object> validBg_, invalidBg_;
  float bigScale_ = 1.2f, duration_ = 0.12f;
  int loopCount_ = 4;
  Ease ease_ = Ease::OutQuad;
};

}  // namespace ladle::world::inline ui
