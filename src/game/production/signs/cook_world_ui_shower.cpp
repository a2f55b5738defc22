/*
 * Shows over a cook either the progress of a dish or its refusal, and pops a name tag in and out
 * on expand and shrink. ShowSuccessful and ShowFailed set the dish's name and stop the opposite
 * sign before they show their own.
 */
#include "game/production/signs/cook_world_ui_shower.hpp"

#include "engine/ui/graphics/label.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/production/signs/circle_progress_ui_view.hpp"
#include "game/production/signs/customer_world_ui_shower.hpp"

namespace ladle::world {

FIELDS_OF(CookWorldUIShower, ExpandableWorldUIShower, iconedCircleProgressUIView_, orderDeniedUI_, nameTag_, foodText_)

void CookWorldUIShower::ShowSuccessful(float duration, const std::string& recipeId) {
  ChangeFoodName(recipeId);
  orderDeniedUI_->StopUI();
  iconedCircleProgressUIView_->StartProgressUI(duration, recipeId);
}

void CookWorldUIShower::ShowFailed(const std::string& recipeId) {
  ChangeFoodName(recipeId);
  iconedCircleProgressUIView_->StopUI();
  orderDeniedUI_->ShowIcon(recipeId);
}

void CookWorldUIShower::ChangeFoodName(const std::string& recipeId) {
  // The label gets a key, not text: a recipe named Soup gives "World/Soup".
  foodText_->setKey("World/" + recipes_->Get(recipeId).RecipeName());
}

void CookWorldUIShower::ResetName() {
  // The key in the label stays until the next dish.
  Shrink();
}

void CookWorldUIShower::Hide() {
  orderDeniedUI_->StopUI();
  iconedCircleProgressUIView_->StopUI();
  Shrink();
}

void CookWorldUIShower::OnExpand() {
  PopIn(*nameTag_);
}

void CookWorldUIShower::OnShrink(std::string_view) {
  PopOut(*nameTag_);
}

}  // namespace ladle::world
