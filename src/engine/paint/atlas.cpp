#include "engine/paint/atlas.hpp"

#include <stdexcept>

#include "engine/paint/distance_field.hpp"
#include "engine/paint/fonts.hpp"

namespace ladle {

namespace {

constexpr int pixelsPerEm = 48, reach = 9;  // wide enough for an outline of 0.15 em and its soft edge

}  // namespace

Image Atlas::Shelves::put(glm::ivec2 size, const std::uint8_t* bytes) {
  constexpr int side = 2048, rise = 256;
  if (size.x > side || size.y > side) throw std::invalid_argument("a picture too large for the atlas");
  auto stepped = [&](int value) { return (value + gap - 1) / gap * gap; };
  if (next.x + size.x > side) next = {0, rowEnd};
  if (sheets.empty() || next.y + size.y > side) {
    sheets.push_back(std::make_unique<Sheet>(side, rise, kind));
    next = {0, 0};
    rowEnd = 0;
  }
  Sheet& sheet = *sheets.back();
  while (next.y + size.y > sheet.size().y) sheet.grow(sheet.size().y + rise);
  sheet.write(next, size, bytes);
  Image image;
  image.sheet = &sheet;
  image.part = glm::vec4(next, next + size);
  next.x = stepped(next.x + size.x + gap);
  rowEnd = std::max(rowEnd, stepped(next.y + size.y + gap));
  return image;
}

template <class T>
template <class Draw>
const T& Atlas::Known<T>::get(std::uint32_t glyph, Draw draw) {
  if (glyph >= places.size()) places.resize(glyph + 1, -1);
  if (places[glyph] < 0) {
    items.push_back(draw());
    places[glyph] = int(items.size()) - 1;
  }
  return items[std::size_t(places[glyph])];
}

const Atlas::Shape& Atlas::shape(std::uint16_t face, std::uint32_t glyph) {
  if (face >= shapes_.size()) shapes_.resize(face + 1u);
  return shapes_[face].get(glyph, [&] {
    constexpr int finer = 2;
    GlyphPicture picture = fonts_.picture(face, glyph, pixelsPerEm * finer);
    if (picture.bytes.empty()) return Shape{};
    DistanceField field = distanceField(picture.bytes.data(), 1, picture.size, finer, reach);
    Image image = distances_.put(field.size, field.bytes.data());
    const float em = pixelsPerEm;
    return Shape{image.sheet, image.part, (glm::vec2(picture.corner) / float(finer) - float(reach)) / em,
                 image.size() / em, float(reach) / em};
  });
}

const Image& Atlas::emoji(std::uint16_t face, std::uint32_t glyph) {
  if (face >= emoji_.size()) emoji_.resize(face + 1u);
  return emoji_[face].get(glyph, [&] {
    GlyphPicture drawn = fonts_.picture(face, glyph, 0);
    Picture picture(drawn.size);
    picture.bytes = std::move(drawn.bytes);
    return add(picture);
  });
}

Image Atlas::add(const Picture& picture) {
  if (picture.bytes.empty()) return {};
  constexpr int coarser = 2;
  Image image = colours_.put(picture.size, picture.bytes.data());
  DistanceField field = distanceField(&picture.bytes[3], 4, picture.size, coarser, reach);
  Image outline = distances_.put(field.size, field.bytes.data());
  image.outline = outline.sheet;
  image.outlinePart = outline.part;
  image.outlineReach = reach * coarser;
  return image;
}

}  // namespace ladle
