/*
 * Shows a delivery order in two forms, a small one and a large one, which expanding and shrinking
 * swap. EnableCanvas fills both from the recipe before it switches the canvas on, so either is
 * ready to be shown. Changes of a food's status go straight on to foods_.
 */
#include "game/production/signs/delivery_world_ui_shower_view.hpp"

#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/data/values/ingredient.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/presentation/cells/ingredient_ui.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/production/signs/order_world_ui_shower_view.hpp"

namespace ladle::world {

FIELDS_OF(DeliveryWorldUIShowerView, ExpandableWorldUIShower, canvas_, shrinked_, expanded_, foods_, recipeIcon_,
          shrinkedRecipeIcon_, foodCountText_, shrinkedFoodCountText_, titleText_, ingredientUis_)

void DeliveryWorldUIShowerView::EnableCanvas(const std::string& recipeIdentifier, int totalFoodCount) {
  const RecipeAccessor& recipe = recipes_->Get(recipeIdentifier);
  std::string count = std::to_string(totalFoodCount), name = "World/" + recipe.RecipeName();
  recipeIcon_->SetIcon(recipe.IconAddress());
  shrinkedRecipeIcon_->SetIcon(recipe.IconAddress());
  shrinkedFoodCountText_->setText("×" + count);
  titleText_->setKey(name);
  // The name goes in a list apart from the count, as it is a key, the same one that titleText_
  // gets, while the count is plain text.
  foodCountText_->setArguments({{"count", count}}, {{"recipe", name}});
  ShowIngredients(recipe);
  canvas_->setActive(true);
}

void DeliveryWorldUIShowerView::ShowIngredients(const RecipeAccessor& recipe) {
  auto& ingredients = recipe.IngredientProducts();
  for (std::size_t i = 0; i < ingredientUis_.size(); ++i) {
    IngredientUI& cell = *ingredientUis_[i];
    cell.SetVisible(i < ingredients.size());
    if (i >= ingredients.size()) continue;
    auto& [product, amount] = ingredients[i];
    auto& icons = products_->Get(product).IngredientIconAddresses();
    cell.CloseBackground();
    // Amounts count from 1: an amount of 2 takes icons[1]. For 0 the cast makes a huge index,
    // which fails the test just as an amount beyond the list does, and the address is empty.
    cell.SetIcon(std::size_t(amount - 1) < icons.size() ? icons[std::size_t(amount - 1)] : "");
  }
}

void DeliveryWorldUIShowerView::DisableCanvas() {
  Shrink();
  canvas_->setActive(false);
}

void DeliveryWorldUIShowerView::FoodStatusChanged(int foodId, BixOrderStatus status, const std::string& recipeId) {
  foods_->FoodStatusChanged(foodId, status, recipeId);
}

void DeliveryWorldUIShowerView::Dispose() {
  // Either reference may be empty at this point, so each is tested before use.
  if (foods_) foods_->Dispose();
  if (canvas_) DisableCanvas();
}

void DeliveryWorldUIShowerView::OnExpand() {
  PopOut(*shrinked_);
  PopIn(*expanded_);
}

void DeliveryWorldUIShowerView::OnShrink(std::string_view) {
  PopOut(*expanded_);
  PopIn(*shrinked_);
}

}  // namespace ladle::world
