#include "game/production/lines/belt_drive.hpp"

#include "engine/view/mesh_view.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle::world {

FIELDS(BeltDrive, belts_)

void BeltDrive::lateUpdate() {
  travelled_ += beltSpeed * factor_ * float(Loop::current().clock().delta());
  if (travelled_ >= 1) travelled_ -= 1;  // the stripes repeat, and a large number would make them stutter
  for (auto& belt : belts_)
    if (belt) belt->setValues({travelled_, 0, 0, 0});
}

}  // namespace ladle::world
