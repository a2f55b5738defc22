#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include <glm/vec2.hpp>

namespace ladle {

/// One shape out of a typeface. Lengths are in ems, so a text is measured once for all sizes.
struct Glyph {
  std::uint32_t shape;  ///< the typeface's own number for it
  std::uint32_t byte;   ///< where its character starts in the text
  std::uint16_t face;   ///< which typeface
  float advance;        ///< from here to the next glyph
  glm::vec2 offset;     ///< from the pen's place
};

/// Pixels of one glyph: one byte each (how far it is covered), or four (red, green, blue, alpha; the colours already
/// multiplied with alpha) for a colour emoji. Rows run from the bottom up.
struct GlyphPicture {
  glm::ivec2 size{0, 0};
  glm::ivec2 corner{0, 0};  ///< the bottom left pixel, seen from the pen's place
  float pixelsPerEm = 0;
  std::vector<std::uint8_t> bytes;
};

/// The typefaces that text is set in: each character comes from the first one that has it. Only Japanese ones are
/// taken from a fallback first, since the main typeface has but some of them. Needs no graphics device.
class Fonts {
 public:
  /// Starts with the game's own typeface and fallbacks. Throws std::runtime_error if there is no usable font at all.
  Fonts();
  ~Fonts();
  /// Those that all of the game's interface is set in, opened when first needed. Their fallbacks follow the player's
  /// language; whoever changes them sets them back.
  static Fonts& shared();

  /// Replaces the typefaces that are asked after the main one. A name is that of a font file without its ending,
  /// looked up among the system's fonts, or a path. What is not there is skipped; the colour emoji are always asked.
  void setFallbacks(std::span<const std::string> names);
  /// Those that are there, as setFallbacks() takes them.
  std::vector<std::string> fallbacks() const;
  /// Grows whenever the list changes: texts laid out before are still good to draw, but may look better anew.
  unsigned revision() const;

  /// Appends the glyphs of a text in one line, in the order they are drawn. The text must be valid UTF-8.
  void shape(std::string_view text, std::vector<Glyph>& glyphs);
  /// The height of a capital letter in ems.
  float capitalHeight() const;

  bool isColour(std::uint16_t face) const;
  /// Colour emoji come in the one size they have, whatever is asked.
  GlyphPicture picture(std::uint16_t face, std::uint32_t shape, int pixelsPerEm);

 private:
  struct Library;
  std::unique_ptr<Library> library_;
};

}  // namespace ladle
