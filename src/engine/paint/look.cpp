#include "engine/paint/look.hpp"

#include <algorithm>

#include "kernel/text.hpp"

namespace ladle::look {

TextStyle onColour(float size) {
  TextStyle style = onPaper(size);
  style.colour = white;
  // Thinner than 3 units it would vanish, and thicker than 18 it swallows what it surrounds.
  style.outline = std::clamp(0.13f, 3 / size, 18 / size);
  return style;
}

TextStyle onPaper(float size) {
  return {.size = size, .colour = ink, .across = TextStyle::Across::Middle, .down = TextStyle::Down::Middle};
}

ShapeStyle button(const Hue& hue) {
  return {.fill = hue.face,
          .gloss = hue.gloss,
          .lip = 10,
          .lipColour = hue.lip,
          .outline = 5,
          .outlineColour = ink,
          .shadow = 7};
}

ShapeStyle plate(const Colour& fill) {
  return {.fill = fill, .outline = 5, .outlineColour = ink, .shadow = 7};
}

ShapeStyle row() {
  return {.fill = card, .outline = 3, .outlineColour = cardEdge, .shadow = 5, .shadowColour = cardEdge};
}

void bar(Painter& painter, const Rect& area, float share, const Hue& hue, Outline outline) {
  float height = area.size.y, width = std::max(height, area.size.x * std::min(share, 1.f));
  painter.box(area, height / 2, {.fill = track, .outline = outline == Outline::Yes ? 4.f : 0, .outlineColour = ink});
  if (share <= 0) return;
  painter.box({area.corner, {width, height}}, height / 2, {.fill = hue.face});
  Rect shine{area.corner + height * glm::vec2(0.3f, 0.58f), {width - 0.6f * height, 0.26f * height}};
  painter.box(shine, shine.size.y / 2, {.fill = hue.gloss});
}

void plus(Painter& painter, glm::vec2 middle, float radius, const Hue& hue) {
  painter.disc(
      middle, radius,
      {.fill = hue.face, .lip = radius * 0.13f, .lipColour = hue.lip, .outline = 4, .outlineColour = ink, .shadow = 6});
  glm::vec2 face = middle + glm::vec2(0, radius * 0.06f), beam = radius * glm::vec2(1.12f, 0.38f);
  painter.box(Rect::around(face, beam), beam.y * 0.3f, {.fill = white});
  painter.box(Rect::around(face, {beam.y, beam.x}), beam.y * 0.3f, {.fill = white});
}

void awning(Painter& painter, const Rect& area, const Hue& hue) {
  constexpr float stripe = 90, lip = 7;
  painter.awning(area, std::clamp(saturate<int>(area.size.x / stripe + 0.5f), 2, 100),
                 {.fill = hue.face, .lip = lip, .lipColour = hue.lip},
                 {.fill = card, .lip = lip, .lipColour = canvasShade});
}

void sign(Painter& painter, glm::vec2 tip, std::string_view icon, std::optional<float> share, const Hue& hue) {
  constexpr float radius = 27, width = 8;
  glm::vec2 middle = tip + glm::vec2(0, radius * 1.42f);
  painter.bubble(Rect::around(middle, glm::vec2(2 * radius)), radius, tip,
                 {.fill = white, .outline = 4, .outlineColour = ink, .shadow = 5});
  if (share) {
    painter.ring(middle, radius - 1.5f, width, chip);
    painter.ring(middle, radius - 1.5f, width, hue.face, 0, *share * 360);
  }
  painter.icon(icon, middle, radius * (share ? 1.2f : 1.43f));
}

}  // namespace ladle::look
