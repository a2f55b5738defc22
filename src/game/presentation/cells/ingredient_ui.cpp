#include "game/presentation/cells/ingredient_ui.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/object.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/presentation/panels/pop.hpp"

namespace ladle::world::inline ui {

FIELDS(IngredientUI, icon_, validBg_, invalidBg_, bigScale_, duration_, loopCount_, ease_)

void IngredientUI::SetVisible(bool isVisible) {
  object().setActive(isVisible);
}

void IngredientUI::SetActive(bool isValid) {
  validBg_->setActive(isValid);
  invalidBg_->setActive(!isValid);
}

void IngredientUI::CloseBackground() {
  validBg_->setActive(false);
  invalidBg_->setActive(false);
}

void IngredientUI::SetIcon(std::string icon) {
  icon_->SetIcon(std::move(icon));
}

void IngredientUI::ActivateCantUnlockAnimation() {
  KillTweens(object());
  object().setLocalScale({1, 1, 1});
  scaleTo(object(), glm::vec3(bigScale_), duration_).ease(ease_).loops(loopCount_, Repeat::BackAndForth);
}

}  // namespace ladle::world::inline ui
