#include "game/service_sim/staff/arrival.hpp"

#include "engine/prefab/prefab.hpp"
#include "foundation/logging/logger.hpp"
#include "game/presentation/effects/drop_in.hpp"
#include "game/service_sim/staff/staff_looks.hpp"

namespace ladle::world {

Component* MakeStaff(const zeph::Asset<Prefab>& prefab, const std::string& address, Object& parent,
                     zeph::IZephLogger& logger, std::string_view type, Component* (*find)(Object&)) {
  if (prefab) {
    Object& made = prefab->make(parent.scene(), &parent);
    if (Component* found = find(made)) return found;
    made.destroy();
  }
  logger.E("The template loaded from {0} has no {1} component", {address, type});
  return nullptr;
}

void Welcome(Object& person, int number, Arrival arrival) {
  auto* looks = person.getBelow<StaffLooks>();
  if (!looks) return;
  looks->Wear(number);
  if (arrival == Arrival::JustBought) DropIn(looks->object());
}

}  // namespace ladle::world
