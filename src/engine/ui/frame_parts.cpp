/*
 * Paints the dim ground behind a frame and the coloured pieces on it. Neither part keeps a link to
 * its frame: each looks it up from its object when it paints or is tapped, so a new hue of the
 * frame shows with the next painting.
 */
#include "engine/ui/frame_parts.hpp"

#include "engine/paint/look.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/frame.hpp"

namespace ladle {

FIELDS_OF(Backdrop, Graphic, opacity_)
FIELDS_OF(Trim, Graphic, shape_, corner_)

namespace {

const look::Hue& coloursOf(Frame::Hue hue) {
  using enum Frame::Hue;
  switch (hue) {
    case Red:
      return look::alert;
    case Gold:
      return look::claim;
    case Violet:
      return look::boost;
    case Teal:
      return look::teal;
    case Blue:
      return look::info;
  }
  return look::alert;
}

}  // namespace

void Backdrop::paint(Painter& painter, const Rect& room) {
  painter.box(room.inset(-2), 0, {.fill = look::colour(0x3A1C2E).faded(opacity_)});
}

void Backdrop::tapped(const Pointer&) {
  if (Frame* frame = object().getAbove<Frame>()) frame->dismiss();
}

void Trim::paint(Painter& painter, const Rect& room) {
  const Frame* frame = object().getAbove<Frame>();
  // Without a frame above, the piece falls back to red.
  const look::Hue& hue = coloursOf(frame ? frame->hue() : Frame::Hue::Red);
  switch (shape_) {
    case Shape::Awning: {
      // With a corner of 24, a room 300 high is clipped to a shape 324 high that starts 24 lower,
      // which puts the lower round corners outside of the room.
      Painter::Scope scope(painter);
      glm::vec2 below(0, corner_);  // only the upper corners are cut
      painter.clip({room.corner - below, room.size + below}, corner_);
      return look::awning(painter, room, hue);
    }
    case Shape::Band:
      return painter.box(room, 0, {.fill = hue.lip});
    case Shape::Ribbon: {
      ShapeStyle ribbon = look::button(hue);
      ribbon.lip = 12;
      ribbon.outline = 6;
      return painter.box(room, 40, ribbon);
    }
  }
}

}  // namespace ladle
