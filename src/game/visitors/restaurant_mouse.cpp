/*
 * Counts the zones tagged "Outside" that the mouse is in, for IsTouchable to check.
 */
#include "game/visitors/restaurant_mouse.hpp"

#include <algorithm>

#include "engine/scene/object.hpp"
#include "kernel/class.hpp"

namespace ladle::world {

FIELDS_OF(RestaurantMouse, ClickableMono, dontUseOutsideColliders_)

static bool IsOutside(const BoxCollider& zone) {
  return zone.object().tag() == "Outside";
}

void RestaurantMouse::entered(BoxCollider& zone) {
  if (IsOutside(zone)) ++outsideCounter_;
}

void RestaurantMouse::left(BoxCollider& zone) {
  // After disabled() has reset the count, a late leave must not make it -1, which would hide the
  // next entry.
  if (IsOutside(zone)) outsideCounter_ = std::max(outsideCounter_ - 1, 0);
}

}  // namespace ladle::world
