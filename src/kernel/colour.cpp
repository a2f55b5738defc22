#include "kernel/colour.hpp"

#include <algorithm>
#include <bit>
#include <charconv>
#include <stdexcept>

namespace ladle {

namespace {

std::uint32_t byteOf(float part) {
  return std::uint32_t(std::clamp(part, 0.f, 1.f) * 255 + 0.5f);
}

}  // namespace

Colour Colour::parse(std::string_view text) {
  std::uint32_t bits = 0;
  bool shape = (text.size() == 7 || text.size() == 9) && text[0] == '#';
  auto [end, error] = std::from_chars(text.data() + shape, text.data() + text.size(), bits, 16);
  if (!shape || error != std::errc() || end != text.data() + text.size())
    throw std::invalid_argument("not a colour like #RRGGBB or #RRGGBBAA: \"" + std::string(text) + '"');
  if (text.size() == 7) bits = bits << 8 | 255;
  auto part = [bits](int shift) { return float(bits >> shift & 255) / 255; };
  return {part(24), part(16), part(8), part(0)};
}

std::string Colour::text() const {
  std::string text = "#";
  for (float part : {r, g, b, a})
    for (std::uint32_t byte = byteOf(part); int shift : {4, 0}) text += "0123456789ABCDEF"[byte >> shift & 15];
  if (text.ends_with("FF")) text.resize(7);
  return text;
}

std::uint32_t Colour::packed() const {
  static_assert(std::endian::native == std::endian::little);
  return byteOf(r) | byteOf(g) << 8 | byteOf(b) << 16 | byteOf(a) << 24;
}

Colour mix(const Colour& from, const Colour& to, float share) {
  auto part = [share](float a, float b) { return a + (b - a) * share; };
  return {part(from.r, to.r), part(from.g, to.g), part(from.b, to.b), part(from.a, to.a)};
}

}  // namespace ladle
