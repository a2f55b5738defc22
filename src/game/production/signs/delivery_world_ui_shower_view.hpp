#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/production/signs/expandable_world_ui_shower.hpp"
#include "game/world_core/events/order_ui_data.hpp"

namespace ladle::world {

inline namespace ui {
class IngredientUI;
}
class OrderWorldUIShowerView;

/// Over the tray of a delivery: how many of which dish. Tapped, it shows the ingredients and how far each dish is.
class DeliveryWorldUIShowerView final : public ExpandableWorldUIShower {
 public:
  void EnableCanvas(const std::string& recipeIdentifier, int totalFoodCount);
  void DisableCanvas();
  /// Foods are known by their place in the order.
  void FoodStatusChanged(int foodId, BixOrderStatus status, const std::string& recipeId);
  /// Forgets the foods.
  void Dispose();

 private:
  DESCRIBED(DeliveryWorldUIShowerView);
  void OnExpand() override;
  void OnShrink(std::string_view closeType) override;
  void ShowIngredients(const RecipeAccessor& recipe);

  Ref<Object> canvas_, shrinked_, expanded_;
  Ref<OrderWorldUIShowerView> foods_;
  Ref<zeph::AssetIcon> recipeIcon_, shrinkedRecipeIcon_;
  Ref<Label> foodCountText_, shrinkedFoodCountText_, titleText_;
  std::vector<Ref<IngredientUI>> ingredientUis_;

  RecipeContextAccessor* recipes_ = nullptr;
  ProductContextAccessor* products_ = nullptr;
  WANTS(DeliveryWorldUIShowerView, recipes_, products_);
};

}  // namespace ladle::world
