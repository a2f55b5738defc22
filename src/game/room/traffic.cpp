#include "game/room/traffic.hpp"

#include "engine/scene/object.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle::room {

FIELDS(Traffic, speed_, from_, to_)

void Traffic::update() {
  glm::vec3 place = object().localPosition();
  place.x += speed_ * float(Loop::current().clock().delta());
  if (place.x > to_) place.x = from_;
  if (place.x < from_) place.x = to_;
  object().setLocalPosition(place);
}

}  // namespace ladle::room
