#pragma once
#include <map>
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/object.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/events/order_ui_data.hpp"
#include "kernel/colour.hpp"

namespace ladle::world {

class OrderFoodIconUI;

/// The foods of an order below its object, each on the colour of how far it is. They are known by their place in the
/// order.
class OrderWorldUIShowerView final : public Component {
 public:
  /// Nothing when that food is there already.
  void AddFoodIcon(int foodId, const std::string& recipeId);
  void FoodStatusChanged(int foodId, BixOrderStatus status, const std::string& recipeId);
  /// Forgets the foods.
  void Dispose();

 private:
  DESCRIBED(OrderWorldUIShowerView);

  std::string cell_;  // the prefab of one food
  Colour red_, green_, yellow_;

  RecipeContextAccessor* recipes_ = nullptr;
  Prefabs* prefabs_ = nullptr;
  std::map<int, Ref<OrderFoodIconUI>> cells_;
  WANTS(OrderWorldUIShowerView, recipes_, prefabs_);
};

}  // namespace ladle::world
