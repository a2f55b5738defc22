#include "game/service_sim/staff/arrival.hpp"

#include "game/presentation/effects/drop_in.hpp"
#include "game/service_sim/staff/staff_looks.hpp"

namespace ladle::world {

void Welcome(Object& person, int number, Arrival arrival) {
  auto* looks = person.getBelow<StaffLooks>();
  if (!looks) return;
  looks->Wear(number);
  if (arrival == Arrival::JustBought) DropIn(looks->object());
}

}  // namespace ladle::world
