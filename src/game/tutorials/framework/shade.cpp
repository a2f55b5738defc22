#include "game/tutorials/framework/shade.hpp"

#include <algorithm>
#include <cmath>

#include "engine/paint/look.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle::world::inline tutorials {

FIELDS_OF(Shade, Graphic, look_, colour_)

void Shade::paint(Painter& painter, const Rect& room) {
  if (colour_.a <= 0 || room.isEmpty()) return;
  if (look_ == Look::Rim) return PaintRim(painter, room);
  // Cut by a clip and not by its own soft edge, so that neighbours meet without a seam.
  Painter::Scope scope(painter);
  painter.clip(room);
  painter.box(room.inset(-4), 0, {.fill = look_ == Look::Fading ? colour_.faded(0) : colour_, .fillBelow = colour_});
}

void Shade::PaintRim(Painter& painter, const Rect& room) const {
  constexpr float width = 14, radius = 20;
  const float breath = float(std::sin(Loop::current().clock().time() * 5)) + 1;
  Painter::Scope scope(painter);
  painter.fade(std::min(colour_.a * 2, 1.f));
  painter.box(room.inset(width / 2 - 1), radius,
              {.fill = clear, .outline = width + 2 * breath, .outlineColour = look::claim.gloss});
}

}  // namespace ladle::world::inline tutorials
