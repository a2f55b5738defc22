#pragma once
#include <memory>

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include "engine/gpu/picture.hpp"

namespace ladle {

class Texture;

/// Pixels in main memory, copied to the graphics device when something there first needs them. So pictures can be made
/// and laid out without a device. Colours are multiplied with their alpha.
class Sheet {
 public:
  /// A distance sheet holds one byte a pixel, see DistanceField.
  enum class Kind { Colour, Distance };

  /// An empty one, which can grow until it is square.
  Sheet(int width, int height, Kind kind);
  /// Of plain colours, as a file has them.
  explicit Sheet(Picture picture);
  /// Shows what is drawn into somebody else's texture, which must live as long as this.
  explicit Sheet(const Texture& drawn);
  ~Sheet();
  Sheet(const Sheet&) = delete;

  glm::ivec2 size() const { return size_; }
  void write(glm::ivec2 corner, glm::ivec2 size, const std::uint8_t* bytes);
  /// Adds empty rows at the top.
  void grow(int height);

  /// Needs an open window. The reference is good until the sheet grows or ends.
  const Texture& texture();

 private:
  glm::ivec2 size_;
  Kind kind_;
  int bytesPerPixel_;
  std::shared_ptr<std::uint8_t[]> bytes_;
  int changedFrom_ = 0, changedTo_ = 0;  ///< rows not on the device yet
  const Texture* drawn_ = nullptr;
  std::unique_ptr<Texture> texture_;
};

/// A part of a sheet.
struct Image {
  Sheet* sheet = nullptr;
  glm::vec4 part{0, 0, 0, 0};    ///< left, bottom, right, top in the sheet's pixels
  glm::vec4 border{0, 0, 0, 0};  ///< from the same sides: pixels that keep their size when the image is stretched

  /// A sticker's outline, for the white rim and the shadow round it; none on other images.
  Sheet* outline = nullptr;
  glm::vec4 outlinePart{0, 0, 0, 0};
  float outlineReach = 0;  ///< in the image's pixels

  Image() = default;
  explicit Image(Sheet& sheet) : sheet(&sheet), part(0, 0, sheet.size()) {}

  glm::vec2 size() const { return {part.z - part.x, part.w - part.y}; }
  /// The part as a shader reads it, from 0 to 1 in the sheet's texture. Ask at each drawing: sheets grow.
  glm::vec4 coordinates() const { return part / glm::vec4(sheet->size(), sheet->size()); }
};

}  // namespace ladle
