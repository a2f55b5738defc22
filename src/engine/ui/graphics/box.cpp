/*
 * Turns the style of a box into a shape and paints it. The style first gives a complete shape and
 * a radius; then the fields that are set replace single parts. Last, the style decides whether the
 * result becomes a star, a plus, a bubble or a rounded box.
 */
#include "engine/ui/graphics/box.hpp"

#include <algorithm>

#include "engine/paint/look.hpp"

namespace ladle {

FIELDS_OF(Box, Graphic, style_, fill_, outlineColour_, radius_, outline_, lip_, shadow_, tip_)

namespace {

constexpr float roundEnds = 1e4f;  // the painter cuts it to half of the height
constexpr float tail = 26;         // of a bubble

float radiusOf(Box::Style style) {
  using enum Box::Style;
  switch (style) {
    case Paper:
    case Card:
      return 24;
    case Chip:
    case Pill:
    case Track:
    case Badge:
    case Tag:
      return roundEnds;
    case Tile:
    case Close:
      return 28;
    // Rows, bubbles and the faces of buttons except Close. Star and Plus get it too, but are
    // painted without a radius.
    default:
      return 30;
  }
}

ShapeStyle shapeOf(Box::Style style) {
  using enum Box::Style;
  switch (style) {
    case Paper:
    case Card:
      return look::plate(look::paper);
    case Row:
      return look::row();
    case Chip:
      return {.fill = look::chip};
    case Tile:
      return {.fill = look::mint};
    case Pill:
      return {.fill = look::white, .outline = 4, .outlineColour = look::ink, .shadow = 5};
    case Track: {
      ShapeStyle track = look::plate(look::track);
      track.gloss = look::trackGloss;
      return track;
    }
    case Badge:
      return {.fill = look::alert.face, .outline = 5, .outlineColour = look::ink};
    case Tag:
      return {.fill = look::alert.face, .outline = 4, .outlineColour = look::ink};
    case Bubble:
      return look::plate(look::white);
    case Plain:
      return look::button(look::plain);
    case Buy:
    case Plus:
      return look::button(look::buy);
    case Claim:
    case Star:
      return look::button(look::claim);
    case Info:
      return look::button(look::info);
    case Close:
      return look::button(look::alert);
    case Boost:
      return look::button(look::boost);
    case TooDear:
      return look::button(look::tooDear);
  }
  // Each style has returned above. As the switch has no default, a compiler can warn when a new
  // style is not handled.
  return {};
}

void paintStar(Painter& painter, const Rect& room, ShapeStyle shape) {
  shape.gloss = {0, 0, 0, 0};
  painter.star(room.middle(), std::min(room.size.x, room.size.y) / 2, shape);
}

}  // namespace

ShapeStyle Box::shape() const {
  ShapeStyle shape = shapeOf(style_);
  if (fill_) {
    shape.fill = *fill_;
    // Otherwise the gloss of the style would still lie over the new fill.
    shape.gloss = {0, 0, 0, 0};
  }
  if (outlineColour_) shape.outlineColour = *outlineColour_;
  if (outline_) shape.outline = *outline_;
  if (lip_) shape.lip = *lip_;
  if (shadow_) shape.shadow = *shadow_;
  return shape;
}

void Box::paint(Painter& painter, const Rect& room) {
  ShapeStyle shape = this->shape();
  float radius = radius_.value_or(radiusOf(style_));
  if (style_ == Style::Star) return paintStar(painter, room, shape);
  // Takes only a place and a radius, so replaced parts of the shape don't show on a plus.
  if (style_ == Style::Plus) return look::plus(painter, room.middle(), std::min(room.size.x, room.size.y) / 2);
  // The tip lies below the rectangle: in a room 200 wide with its corner at 0, 0, a tip_ of 30
  // puts it at 130, -26.
  if (style_ == Style::Bubble)
    return painter.bubble(room, radius, {room.middle().x + tip_, room.corner.y - tail}, shape);
  painter.box(room, radius, shape);
  // The middle keeps its own colour, so a replaced fill shows only in the rim of 7 units. The
  // usual radius of 24 becomes 18 here, and one below 6 becomes 0.
  if (style_ == Style::Card) painter.box(room.inset(7), std::max(radius - 6, 0.f), {.fill = look::card});
}

}  // namespace ladle
