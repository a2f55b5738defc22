#pragma once
#include <cstdint>
#include <limits>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include <glm/vec2.hpp>

#include "kernel/colour.hpp"

namespace ladle {

class Fonts;

/// How a text looks and how it fills its room. Lengths are in canvas units.
struct TextStyle {
  enum class Across { Left, Middle, Right };
  enum class Down { Top, Middle, Bottom };
  enum class Wrap { Off, Words, Evenly };  ///< Evenly leaves no word alone on the last of several lines
  enum class TooLong { Show, Shorten };

  float size = 36;
  float smallest = 0;  ///< above 0, the text shrinks down to this until it fits
  Colour colour{0x4A / 255.f, 0x2B / 255.f, 0x3F / 255.f};
  float outline = 0;  ///< its width as a share of the size; 0.13 is right for text on colour
  Colour outlineColour{0x4A / 255.f, 0x2B / 255.f, 0x3F / 255.f};
  Across across = Across::Left;
  Down down = Down::Top;
  Wrap wrap = Wrap::Off;
  TooLong tooLong = TooLong::Show;  ///< Shorten ends what does not fit with an ellipsis
  float lineSpacing = 1;
};

/// A text with all its glyphs in place, measured without a graphics device. It reads the tags of readMarkup() and any
/// bytes, breaks lines at spaces, zero-width spaces, hyphens and between ideographs, and inside a word only where the
/// room is too narrow for it. Positions run from the bottom left corner of its room.
class TextLayout {
 public:
  static constexpr float endless = std::numeric_limits<float>::infinity();

  TextLayout() = default;
  /// An endless room is as large as the text.
  TextLayout(Fonts& fonts, std::string_view text, const TextStyle& style, glm::vec2 room = {endless, endless});

  /// What the text covers; may be larger than its room.
  glm::vec2 size() const { return size_; }
  glm::vec2 room() const { return room_; }
  const TextStyle& style() const { return style_; }
  /// The size in the style, or what it shrank to.
  float fontSize() const { return style_.size * scale_; }
  /// Some of it gave way to an ellipsis.
  bool isShortened() const { return isShortened_; }

  struct Line {
    float left, width, baseline;
    int start, end;  ///< which of the marks
  };
  std::span<const Line> lines() const { return lines_; }

  /// A glyph in its place, or an icon.
  struct Mark {
    static constexpr std::uint16_t icon = 0xFFFF;
    std::uint16_t face;    ///< `icon` for those
    std::uint32_t shape;   ///< for icons: their place in icons()
    std::uint32_t colour;  ///< packed
    float weight;          ///< ems by which all strokes are thickened on every side
    float size;
    glm::vec2 place;  ///< where the pen stands; for icons and emoji their middle
    int character;    ///< how many characters, tags left out, stand before it
  };
  std::span<const Mark> marks() const { return marks_; }
  std::span<const std::string> icons() const { return icons_; }

 private:
  class Setter;
  TextStyle style_;
  float scale_ = 1;
  bool isShortened_ = false;
  glm::vec2 size_{0, 0}, room_{0, 0};
  std::vector<Line> lines_;
  std::vector<Mark> marks_;
  std::vector<std::string> icons_;
};

}  // namespace ladle
