#include "game/production/signs/order_world_ui_shower_view.hpp"

#include "engine/prefab/prefabs.hpp"
#include "engine/ui/graphics/box.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"

namespace ladle::world {

class OrderFoodIconUI final : public Component {
 public:
  void SetIconSprite(const std::string& address) { iconSprite_->SetIcon(address); }
  void SetBackgroundColor(const Colour& colour) { backgroundImage_->setFill(colour); }

 private:
  DESCRIBED(OrderFoodIconUI);
  Ref<zeph::AssetIcon> iconSprite_;
  Ref<Box> backgroundImage_;
};

FIELDS(OrderFoodIconUI, iconSprite_, backgroundImage_)
FIELDS(OrderWorldUIShowerView, cell_, red_, green_, yellow_)

void OrderWorldUIShowerView::AddFoodIcon(int foodId, const std::string& recipeId) {
  Ref<OrderFoodIconUI>& cell = cells_[foodId];
  if (cell) return;
  cell = prefabs_->make(cell_, scene(), &object()).get<OrderFoodIconUI>();
  cell->SetIconSprite(recipes_->Get(recipeId).IconAddress());
}

void OrderWorldUIShowerView::FoodStatusChanged(int foodId, BixOrderStatus status, const std::string& recipeId) {
  AddFoodIcon(foodId, recipeId);
  OrderFoodIconUI& cell = *cells_[foodId];
  if (status == BixOrderStatus::Cooking) cell.SetBackgroundColor(yellow_);
  if (status == BixOrderStatus::Canceled) cell.SetBackgroundColor(red_);
  if (status == BixOrderStatus::Completed) cell.SetBackgroundColor(green_);
}

void OrderWorldUIShowerView::Dispose() {
  for (auto& [foodId, cell] : std::exchange(cells_, {}))
    if (cell) cell->object().destroy();
}

}  // namespace ladle::world
