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

/// Of four bars and four bends, since a box with an outline is never hollow. The bends are as round as a button; what
/// lies outside of them in the rectangle's corners gets the colour.
void Shade::PaintRim(Painter& painter, const Rect& room) const {
  const Rect outer = room.inset(-rimOutside);
  const float radius = std::min({50.f, outer.size.x / 2, outer.size.y / 2});
  const float width = 13 + 2 * float(std::sin(Loop::current().clock().time() * 5));
  const Rect bends = outer.inset(radius);
  auto bend = [&](float reach, float breadth, const Colour& colour) {
    painter.ring(bends.end(), reach, breadth, colour, 0, 90);
    painter.ring({bends.end().x, bends.corner.y}, reach, breadth, colour, 90, 90);
    painter.ring(bends.corner, reach, breadth, colour, 180, 90);
    painter.ring({bends.corner.x, bends.end().y}, reach, breadth, colour, 270, 90);
  };
  {
    Painter::Scope corners(painter);
    painter.clip(room);
    bend(radius + 10, 12, colour_);
  }
  const Colour gold = look::claim.gloss;
  Painter::Scope scope(painter);
  painter.fade(std::min(colour_.a * 2, 1.f));
  for (float x : {outer.corner.x, outer.end().x - width})
    painter.box({{x, bends.corner.y}, {width, bends.size.y}}, 0, {.fill = gold});
  for (float y : {outer.corner.y, outer.end().y - width})
    painter.box({{bends.corner.x, y}, {bends.size.x, width}}, 0, {.fill = gold});
  bend(radius, width, gold);
}

}  // namespace ladle::world::inline tutorials
