#include "engine/paint/painter.hpp"

#include <algorithm>
#include <cmath>

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/paint/atlas.hpp"
#include "engine/paint/fonts.hpp"
#include "engine/paint/icons.hpp"
#include "engine/paint/quad.hpp"
#include "engine/paint/text.hpp"

namespace ladle {

namespace {

/// A part of an area; both are given as left, bottom, right, top, the part in shares of the area.
glm::vec4 between(const glm::vec4& whole, glm::vec4 shares) {
  glm::vec2 low(whole.x, whole.y), size(whole.z - whole.x, whole.w - whole.y);
  return {low.x + size.x * shares.x, low.y + size.y * shares.y, low.x + size.x * shares.z, low.y + size.y * shares.w};
}

/// How the shader reads a part of a circle, clockwise from the top.
glm::vec4 arc(float start, float degrees) {
  float middle = glm::radians(start + degrees / 2), half = glm::radians(std::min(std::abs(degrees), 360.f) / 2);
  if (std::abs(degrees) >= 360) return {0, 1, 0, -1};
  return {std::sin(middle), std::cos(middle), std::sin(half), std::cos(half)};
}

}  // namespace

void Painter::begin(glm::vec2 canvas) {
  canvas_ = canvas;
  state_ = {};
  state_.clip = {0, 0, canvas.x, canvas.y};
  saved_.clear();
  quads_.clear();
  batches_.clear();
  coveredTo_ = 0;
}

int Painter::quads() const {
  return int(quads_.size());
}

Painter::Scope::Scope(Painter& painter) : painter_(painter) {
  painter_.saved_.push_back(painter_.state_);
}

Painter::Scope::~Scope() {
  painter_.state_ = painter_.saved_.back();
  painter_.saved_.pop_back();
}

void Painter::move(glm::vec2 by) {
  state_.origin += state_.x * by.x + state_.y * by.y;
}

void Painter::turn(float counterclockwise) {
  float angle = glm::radians(counterclockwise), sine = std::sin(angle), cosine = std::cos(angle);
  glm::vec2 x = state_.x, y = state_.y;
  state_.x = x * cosine + y * sine;
  state_.y = y * cosine - x * sine;
}

void Painter::scale(glm::vec2 factors) {
  state_.x *= factors.x;
  state_.y *= factors.y;
}

void Painter::fade(float opacity) {
  state_.opacity *= std::clamp(opacity, 0.f, 1.f);
}

void Painter::grey() {
  state_.grey = true;
}

void Painter::clip(const Rect& area, float radius) {
  glm::vec2 middle = state_.origin + state_.x * area.middle().x + state_.y * area.middle().y;
  glm::vec2 half = (glm::abs(state_.x) * area.size.x + glm::abs(state_.y) * area.size.y) / 2.f;
  const glm::vec4 now(middle - half, middle + half), before = state_.clip, radiiBefore = state_.clipRadii;
  float scaled = std::min(radius * glm::length(state_.x), std::min(half.x, half.y));
  // A corner stays round where both of its sides come from the same rectangle.
  auto radiusOf = [&](int side, int end, float before1) {
    auto inner = [](int i, float a, float b) { return i < 2 ? a >= b : a <= b; };
    bool isNew = inner(side, now[side], before[side]) && inner(end, now[end], before[end]);
    bool isOld = inner(side, before[side], now[side]) && inner(end, before[end], now[end]);
    return std::max(isNew ? scaled : 0, isOld ? before1 : 0);
  };
  state_.clipRadii = {radiusOf(0, 1, radiiBefore[0]), radiusOf(2, 1, radiiBefore[1]), radiusOf(2, 3, radiiBefore[2]),
                      radiusOf(0, 3, radiiBefore[3])};
  state_.clip = {std::max(now.x, before.x), std::max(now.y, before.y), std::min(now.z, before.z),
                 std::min(now.w, before.w)};
}

/// Returns nothing where the quad, with the margin round it, would not be seen.
Painter::Quad* Painter::add(Kind kind, const Rect& area, float margin) {
  const State& s = state_;
  glm::vec2 middle = area.middle(), half = area.size / 2.f;
  middle = s.origin + s.x * middle.x + s.y * middle.y;
  glm::vec2 extent = glm::abs(s.x) * (half.x + margin) + glm::abs(s.y) * (half.y + margin);
  bool isFlat = s.x.x * s.y.y == s.x.y * s.y.x;  // as a card seen from its edge
  if (isFlat || !(middle.x + extent.x > s.clip.x && middle.x - extent.x < s.clip.z && middle.y + extent.y > s.clip.y &&
                  middle.y - extent.y < s.clip.w && s.clip.x < s.clip.z && s.clip.y < s.clip.w && s.opacity > 0))
    return nullptr;
  Quad& quad = quads_.emplace_back();
  quad.axes = {s.x, s.y};
  quad.middle = middle;
  quad.half = half;
  quad.clip = s.clip;
  quad.clipRadii = s.clipRadii;
  quad.kind = kind;
  quad.opacity = std::uint8_t(std::lround(s.opacity * 255));
  quad.grey = s.grey;
  if (batches_.empty()) batches_.push_back({nullptr, nullptr, 0});
  batches_.back().end = int(quads_.size());
  return &quad;
}

/// For the quad added last.
void Painter::useSheets(Sheet* distances, Sheet* colours) {
  Batch& batch = batches_.back();
  bool other = (distances && batch.distances && distances != batch.distances) ||
               (colours && batch.colours && colours != batch.colours);
  if (other) {
    --batch.end;
    batches_.push_back({distances, colours, int(quads_.size())});
  } else {
    if (distances) batch.distances = distances;
    if (colours) batch.colours = colours;
  }
}

Painter::Quad* Painter::addShape(Kind kind, const Rect& area, const ShapeStyle& style) {
  Quad* quad = add(kind, area, style.outline + std::abs(style.shadow) + style.shadowBlur);
  if (!quad) return nullptr;
  quad->edge = {style.outline, style.lip, style.shadow, style.shadowBlur};
  quad->fill = style.fill.packed();
  quad->fillBelow = style.fillBelow ? style.fillBelow->packed() : quad->fill;
  quad->gloss = style.gloss.packed();
  quad->lip = style.lip > 0 ? style.lipColour.packed() : 0;
  quad->outline = style.outline > 0 ? style.outlineColour.packed() : 0;
  quad->shadow = style.shadow != 0 || style.shadowBlur > 0 ? style.shadowColour.packed() : 0;
  return quad;
}

void Painter::box(const Rect& area, float radius, const ShapeStyle& style) {
  box(area, radius, radius, style);
}

void Painter::box(const Rect& area, float radiusAbove, float radiusBelow, const ShapeStyle& style) {
  if (Quad* quad = addShape(Kind::Box, area, style)) {
    float most = std::min(area.size.x, area.size.y) / 2;
    quad->form = {std::min(radiusAbove, most), std::min(radiusBelow, most), 0, 0};
    noteCover(*quad);
  }
}

/// Screens are filled by a few boxes as wide as the canvas, which are painted from below.
void Painter::noteCover(const Quad& box) {
  constexpr float softEdge = 4;  // a pixel of the smallest window
  const glm::vec2 half(box.half.x * box.axes.x, box.half.y * box.axes.w);
  const glm::vec2 low = glm::max(box.middle - half, glm::vec2(box.clip));
  const glm::vec2 high = glm::min(box.middle + half, glm::vec2(box.clip.z, box.clip.w));
  const bool isUpright = box.axes.y == 0 && box.axes.z == 0;
  const bool isWhole = box.form == glm::vec4(0) && box.edge.y == 0 && box.clipRadii == glm::vec4(0);
  const bool isSolid = (box.fill & box.fillBelow) >> 24 == 255 && box.opacity == 255;
  if (isUpright && isWhole && isSolid && low.x <= 0 && high.x >= canvas_.x &&
      low.y <= std::max(0.f, coveredTo_ - softEdge))
    coveredTo_ = std::max(coveredTo_, high.y);
}

void Painter::bubble(const Rect& area, float radius, glm::vec2 tip, const ShapeStyle& style) {
  float length = std::max(0.f, area.corner.y - tip.y), half = area.size.x / 2;
  ShapeStyle wider = style;
  wider.shadow += length;  // the tail must lie within the quad's margin
  Quad* quad = addShape(Kind::Box, area, wider);
  if (!quad) return;
  radius = std::min({radius, half, area.size.y / 2});
  float room = std::max(0.f, half - radius - length * 0.8f);  // on the straight part of the lower edge
  quad->form = {radius, radius, length, std::clamp(tip.x - area.middle().x, -room, room)};
  quad->edge.z = style.shadow;
  if (style.shadow == 0 && style.shadowBlur == 0) quad->shadow = 0;
}

void Painter::disc(glm::vec2 middle, float radius, const ShapeStyle& style) {
  box(Rect::around(middle, glm::vec2(2 * radius)), radius, style);
}

void Painter::ring(glm::vec2 middle, float radius, float width, const Colour& colour, float start, float degrees) {
  if (degrees <= 0) return;
  Quad* quad = addShape(Kind::Ring, Rect::around(middle, glm::vec2(2 * radius)), {.fill = colour});
  if (!quad) return;
  quad->form = arc(start, degrees);
  quad->edge.y = width;
}

void Painter::star(glm::vec2 middle, float radius, const ShapeStyle& style) {
  Quad* quad = addShape(Kind::Star, Rect::around(middle, glm::vec2(2 * radius)), style);
  if (quad) quad->form.x = radius * 0.13f;
}

void Painter::sparkle(glm::vec2 middle, float radius, const Colour& colour) {
  addShape(Kind::Sparkle, Rect::around(middle, glm::vec2(2 * radius)), {.fill = colour});
}

void Painter::rays(const Rect& area, const Colour& colour, const RayStyle& style) {
  if (style.count <= 0) return;
  Rect lit = Rect::around(area.middle(), glm::min(area.size, 2 * style.radius));
  if (Quad* quad = addShape(Kind::Rays, lit, {.fill = colour}))
    quad->form = {glm::radians(360.f / float(style.count)), glm::radians(style.turn), style.radius, style.corner};
}

void Painter::awning(const Rect& area, int stripes, const ShapeStyle& odd, const ShapeStyle& even) {
  float width = area.size.x / float(stripes);
  for (int i = 0; i < stripes; ++i)
    box({{area.corner.x + width * float(i), area.corner.y}, {width, area.size.y}}, 0, width / 2, i % 2 ? even : odd);
}

void Painter::image(const Image& image, const Rect& area, const ImageStyle& style) {
  if (!image.sheet) return;
  const glm::vec4 border = image.border;
  if (border == glm::vec4(0)) {
    addPart(image, area, {0, 0, 1, 1}, style);
    return;
  }
  // Borders that do not fit shrink together.
  glm::vec2 borders(border.x + border.z, border.y + border.w);
  float fit = std::min({1.f, area.size.x / std::max(borders.x, 1e-3f), area.size.y / std::max(borders.y, 1e-3f)});
  const float xs[] = {0, border.x * fit, area.size.x - border.z * fit, area.size.x};
  const float ys[] = {0, border.y * fit, area.size.y - border.w * fit, area.size.y};
  const float us[] = {0, border.x / image.size().x, 1 - border.z / image.size().x, 1};
  const float vs[] = {0, border.y / image.size().y, 1 - border.w / image.size().y, 1};
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column) {
      Rect part{area.corner + glm::vec2(xs[column], ys[row]), {xs[column + 1] - xs[column], ys[row + 1] - ys[row]}};
      if (!part.isEmpty()) addPart(image, part, {us[column], vs[row], us[column + 1], vs[row + 1]}, style);
    }
}

void Painter::addPart(const Image& image, const Rect& area, glm::vec4 part, const ImageStyle& style) {
  using Fill = ImageStyle::Fill;
  float amount = std::clamp(style.amount, 0.f, 1.f);
  if (amount <= 0) return;
  bool round = style.fill == Fill::Clockwise || style.fill == Fill::Counterclockwise;
  glm::vec4 shown(0, 0, 1, 1);
  if (style.fill == Fill::Left) shown.z = amount;
  if (style.fill == Fill::Right) shown.x = 1 - amount;
  if (style.fill == Fill::Bottom) shown.w = amount;
  if (style.fill == Fill::Top) shown.y = 1 - amount;
  Rect seen{area.corner + area.size * glm::vec2(shown.x, shown.y),
            area.size * glm::vec2(shown.z - shown.x, shown.w - shown.y)};
  Quad* quad = add(Kind::Image, seen, 0);
  if (!quad) return;
  useSheets(nullptr, image.sheet);
  quad->form = between(between(image.part, part), shown);
  quad->fill = style.tint.packed();
  quad->edge = arc(0, !round ? 360 : style.fill == Fill::Clockwise ? amount * 360 : -amount * 360);
}

/// Paints a glyph's or an icon's shape in one colour; `edge` is that of Quad.
void Painter::addSilhouette(Sheet* sheet, glm::vec4 part, const Rect& area, glm::vec4 edge, std::uint32_t colour) {
  Quad* quad = add(Kind::Glyph, area, edge.z);
  if (!quad) return;
  useSheets(sheet, nullptr);
  quad->form = part;
  quad->edge = edge;
  quad->fill = colour;
}

void Painter::icon(std::string_view name, glm::vec2 middle, float size, const ImageStyle& style) {
  const Image& image = icons_.find(name);
  float scale = size / std::max(image.size().x, image.size().y);
  Rect area = Rect::around(middle, image.size() * scale);
  if (image.outline) {
    float reach = image.outlineReach * scale, rim = style.rim;
    auto add = [&](float fall, float covered, const Colour& colour) {
      addSilhouette(image.outline, image.outlinePart, area.inset(-reach), {rim, reach, fall, covered}, colour.packed());
    };
    if (style.shadow > 0) add(style.shadow, rim, style.shadowColour);
    if (rim > 0) add(0, 0, style.rimColour);
  }
  this->image(image, area, style);
}

void Painter::text(const TextLayout& layout, glm::vec2 corner, int characters) {
  const TextStyle& style = layout.style();
  Fonts& fonts = atlas_.fonts();
  auto addGlyph = [&](const TextLayout::Mark& mark, glm::vec4 edge, std::uint32_t colour) {
    const Atlas::Shape& shape = atlas_.shape(mark.face, mark.shape);
    if (!shape.sheet) return;
    edge.y = shape.reach;
    Rect area{corner + mark.place + shape.corner * mark.size, shape.size * mark.size};
    addSilhouette(shape.sheet, shape.part, area, edge * mark.size, colour);
  };
  if (style.outline > 0) {
    // All outlines first, or they would cover their neighbours. They are thicker below, like a lip.
    std::uint32_t colour = style.outlineColour.packed();
    for (const TextLayout::Mark& mark : layout.marks())
      if (mark.character < characters && mark.face != TextLayout::Mark::icon && !fonts.isColour(mark.face))
        addGlyph(mark, {style.outline + mark.weight, 0, style.outline * 0.55f, mark.weight}, colour);
  }
  for (const TextLayout::Mark& mark : layout.marks()) {
    if (mark.character >= characters) continue;
    glm::vec2 place = corner + mark.place;
    if (mark.face == TextLayout::Mark::icon) {
      icon(layout.icons()[mark.shape], place, mark.size * 1.1f, {.rim = style.outline * mark.size * 0.5f});
    } else if (fonts.isColour(mark.face)) {
      const Image& picture = atlas_.emoji(mark.face, mark.shape);
      if (picture.sheet) image(picture, Rect::around(place, picture.size() * (mark.size * 1.1f / picture.size().x)));
    } else {
      addGlyph(mark, {mark.weight, 0, 0, -1}, mark.colour);
    }
  }
}

void Painter::text(std::string_view text, const Rect& area, const TextStyle& style) {
  this->text(TextLayout(atlas_.fonts(), text, style, area.size), area.corner);
}

}  // namespace ladle
