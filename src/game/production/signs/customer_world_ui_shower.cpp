/*
 * Puts the missing dish's picture on the denied sign before showing it.
 */
#include "game/production/signs/customer_world_ui_shower.hpp"

#include "foundation/assets/asset_icon.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"

namespace ladle::world {

FIELDS_OF(ReactionWorldUI, IconedWorldUIBase)
FIELDS_OF(PositiveIconedWorldUI, ReactionWorldUI)
FIELDS_OF(NeutralIconedWorldUI, ReactionWorldUI)
FIELDS_OF(NegativeIconedWorldUI, ReactionWorldUI, foodSprite_)
FIELDS(CustomerWorldUIShower, orderDeniedUI_, orderIsGetUI_, neutralUI_)

void NegativeIconedWorldUI::ShowIcon(const std::string& recipeId) {
  // Ends a showing still under way before its picture changes.
  StopUI();
  foodSprite_->SetIcon(recipes_->Get(recipeId).IconAddress());
  // The overload without arguments, brought in by the using declaration.
  ShowIcon();
}

}  // namespace ladle::world
