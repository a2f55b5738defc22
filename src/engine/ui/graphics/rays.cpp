#include "engine/ui/graphics/rays.hpp"

#include <cmath>

#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle {

FIELDS_OF(Rays, Graphic, colour_, speed_, (style_.count, "count"), (style_.radius, "radius"), (style_.corner, "corner"))

void Rays::paint(Painter& painter, const Rect& room) {
  style_.turn = float(std::fmod(Loop::current().clock().unscaledTime() * double(speed_), 360.0));
  painter.rays(room, colour_, style_);
}

}  // namespace ladle
