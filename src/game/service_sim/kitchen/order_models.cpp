#include "game/service_sim/kitchen/order_models.hpp"

#include "engine/view/particle_view.hpp"

namespace ladle::world {

FIELDS(TrayModel, platePoint_, ps_)
FIELDS(PlateModel, shadow_)
FIELDS(FoodModel)
FIELDS(DeliveryPackModel)

void TrayModel::Sparkle() {
  if (ps_) ps_->play();
}

}  // namespace ladle::world
