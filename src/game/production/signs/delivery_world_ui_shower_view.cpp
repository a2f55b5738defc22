#include "game/production/signs/delivery_world_ui_shower_view.hpp"

#include "engine/prefab/prefabs.hpp"
#include "engine/ui/box.hpp"
#include "engine/ui/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/data/ingredient.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/presentation/cells/ingredient_ui.hpp"
#include "game/presentation/panels/pop.hpp"

namespace ladle::world {

FIELDS_OF(DeliveryWorldUIShowerView, ExpandableWorldUIShower, canvas_, shrinked_, expanded_, iconsParent_, unit_,
          recipeIcon_, shrinkedRecipeIcon_, foodCountText_, shrinkedFoodCountText_, titleText_, ingredientUis_, red_,
          green_, yellow_)

void DeliveryWorldUIShowerView::Inject(RecipeContextAccessor& recipes, ProductContextAccessor& products,
                                       Prefabs& prefabs) {
  recipes_ = &recipes;
  products_ = &products;
  prefabs_ = &prefabs;
}

void DeliveryWorldUIShowerView::EnableCanvas(const std::string& recipeIdentifier, int totalFoodCount) {
  const RecipeAccessor& recipe = recipes_->Get(recipeIdentifier);
  std::string count = std::to_string(totalFoodCount), name = "World/" + recipe.RecipeName();
  recipeIcon_->SetIcon(recipe.IconAddress());
  shrinkedRecipeIcon_->SetIcon(recipe.IconAddress());
  shrinkedFoodCountText_->setText("×" + count);
  titleText_->setKey(name);
  foodCountText_->setArguments({{"count", count}}, {{"recipe", name}});
  ShowIngredients(recipe);
  for (auto& [foodId, unit] : units_) ShowDish(*unit);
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
    cell.SetIcon(std::size_t(amount - 1) < icons.size() ? icons[std::size_t(amount - 1)] : "");
  }
}

void DeliveryWorldUIShowerView::ShowDish(Object& unit) const {
  if (auto* icon = unit.getBelow<zeph::AssetIcon>()) icon->SetIcon(recipeIcon_->Icon());
}

void DeliveryWorldUIShowerView::DisableCanvas() {
  Shrink();
  canvas_->setActive(false);
}

void DeliveryWorldUIShowerView::AddFoodIcon(int foodId) {
  Ref<Object>& unit = units_[foodId];
  if (unit) return;
  unit = prefabs_->make(unit_, scene(), iconsParent_.get());
  ShowDish(*unit);
}

void DeliveryWorldUIShowerView::FoodStatusChanged(int foodId, BixOrderStatus status) {
  AddFoodIcon(foodId);
  Ref<Box> ground = units_[foodId]->get<Box>();
  if (status == BixOrderStatus::Cooking) ground->setFill(yellow_);
  if (status == BixOrderStatus::Canceled) ground->setFill(red_);
  if (status == BixOrderStatus::Completed) ground->setFill(green_);
}

void DeliveryWorldUIShowerView::Dispose() {
  for (auto& [foodId, unit] : std::exchange(units_, {}))
    if (unit) unit->destroy();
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
