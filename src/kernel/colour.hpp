#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace ladle {

/// A plain sRGB colour. Parts run from 0 to 1; brighter ones are kept, so colours can be mixed and scaled freely.
struct Colour {
  float r = 1, g = 1, b = 1, a = 1;

  /// Reads "#RRGGBB" or "#RRGGBBAA", upper or lower case; throws std::invalid_argument on anything else.
  static Colour parse(std::string_view text);
  /// "#RRGGBB", with "AA" only where the colour is not opaque.
  std::string text() const;

  /// Four bytes in the order r, g, b, a in memory, as the graphics device reads them. Parts beyond 0 to 1 are cut.
  std::uint32_t packed() const;

  Colour faded(float alpha) const { return {r, g, b, a * alpha}; }
  Colour scaled(float light) const { return {r * light, g * light, b * light, a}; }
  friend bool operator==(const Colour&, const Colour&) = default;
};

/// From `from` (0) to `to` (1).
Colour mix(const Colour& from, const Colour& to, float share);

}  // namespace ladle
