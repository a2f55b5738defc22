#pragma once
#include <memory>
#include <string>

#include "engine/paint/painter.hpp"
#include "engine/paint/sheet.hpp"
#include "engine/ui/graphic.hpp"

namespace ladle {

ENUM(ImageStyle::Fill, Left, Right, Bottom, Top, Clockwise, Counterclockwise)

/// Shows one of the game's icons by its name, a picture from the content, or one that code brings.
class ImageView final : public Graphic {
 public:
  const std::string& icon() const { return icon_; }
  void setIcon(std::string name);
  /// The address of a PNG file, such as the build makes of each drawing. Views that show the same one share it, and it
  /// is freed with the last of them.
  void setPicture(std::string address);
  /// Held for as long as it is shown; nullptr shows nothing.
  void setSheet(std::shared_ptr<Sheet> sheet);
  bool lacksItsPicture() const { return icon_.empty() && !sheet_ && !picture_.empty(); }
  /// A picture is read when it is first painted, unless somebody asks for it before. False while it is on its way.
  bool takePicture();

  const Colour& tint() const { return style_.tint; }
  void setTint(const Colour& tint) { style_.tint = tint; }
  /// How much of it is shown, 0 to 1, from the side that its fill names.
  float amount() const { return style_.amount; }
  void setAmount(float amount) { style_.amount = amount; }
  void setFill(ImageStyle::Fill side) { style_.fill = side; }
  void setGrey(bool grey) { isGrey_ = grey; }

  void paint(Painter& painter, const Rect& room) override;

 private:
  DESCRIBED(ImageView);
  Rect area(const Rect& room) const;
  void loadPicture();

  std::string icon_, picture_;
  ImageStyle style_;
  glm::vec4 border_{0, 0, 0, 0};  // left, bottom, right, top: pixels that are not stretched
  bool isGrey_ = false, keepsShape_ = true;
  std::shared_ptr<Sheet> sheet_;
};

}  // namespace ladle
