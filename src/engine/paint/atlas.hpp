#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/paint/sheet.hpp"

namespace ladle {

class Fonts;

/// The pictures of all glyphs and emoji, drawn when first asked for and kept close together on few sheets, so that a
/// whole screen is painted in few calls. Needs no graphics device.
class Atlas {
 public:
  explicit Atlas(Fonts& fonts) : fonts_(fonts) {}

  Fonts& fonts() { return fonts_; }

  /// A glyph's distance field. Lengths are in ems, the corner is seen from the pen's place.
  struct Shape {
    Sheet* sheet = nullptr;  ///< none for glyphs that show nothing
    glm::vec4 part{0, 0, 0, 0};
    glm::vec2 corner{0, 0}, size{0, 0};
    float reach = 0;
  };
  /// The reference is good until the next call.
  const Shape& shape(std::uint16_t face, std::uint32_t glyph);

  /// A glyph of a colour typeface.
  const Image& emoji(std::uint16_t face, std::uint32_t glyph);
  /// A picture of one's own, kept as long as the atlas. Its colours must be multiplied with their alpha.
  Image add(const Picture& picture);

 private:
  /// Fills a sheet row by row. It grows as needed; when it is as large as every device allows, the next one starts.
  struct Shelves {
    Sheet::Kind kind;
    int gap;  ///< corners are multiples of it too, which keeps mipmaps clean
    std::vector<std::unique_ptr<Sheet>> sheets{};
    glm::ivec2 next{0, 0};
    int rowEnd = 0;

    Image put(glm::ivec2 size, const std::uint8_t* bytes);
  };

  Fonts& fonts_;
  Shelves distances_{Sheet::Kind::Distance, 1};
  Shelves colours_{Sheet::Kind::Colour, 8};
  template <class T>
  struct Known {
    std::vector<int> places;  ///< by glyph; -1 where not drawn yet
    std::vector<T> items;
    template <class Draw>
    const T& get(std::uint32_t glyph, Draw draw);
  };
  std::vector<Known<Shape>> shapes_;  ///< by typeface
  std::vector<Known<Image>> emoji_;
};

}  // namespace ladle
