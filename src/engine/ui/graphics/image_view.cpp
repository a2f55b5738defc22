/*
 * Paints an icon, a picture from the content or a sheet that code brings. An icon goes before a
 * sheet; a picture is fetched through ScenePictures when it is needed and then painted as a sheet.
 */
#include "engine/ui/graphics/image_view.hpp"

#include <algorithm>

#include "engine/scene/scene.hpp"
#include "engine/ui/graphics/scene_pictures.hpp"
#include "kernel/console.hpp"

namespace ladle {

FIELDS_OF(ImageView, Graphic, icon_, picture_, (style_.tint, "tint"), (style_.fill, "fill"), (style_.amount, "amount"),
          (style_.rim, "rim"), (style_.shadow, "shadow"), border_, (isGrey_, "grey"), keepsShape_)

void ImageView::setIcon(std::string name) {
  icon_ = std::move(name);
  // This also forgets the picture's address.
  setSheet(nullptr);
}

void ImageView::setPicture(std::string address) {
  // An empty address goes on, so that it clears an icon or a sheet too.
  if (!address.empty() && address == picture_) return;
  setIcon({});
  picture_ = std::move(address);
}

void ImageView::setSheet(std::shared_ptr<Sheet> sheet) {
  picture_.clear();
  sheet_ = std::move(sheet);
}

Rect ImageView::area(const Rect& room) const {
  glm::vec2 own(sheet_->size());
  if (!keepsShape_ || border_ != glm::vec4(0)) return room;
  // The largest size that fits without distortion: 100 by 50 in a room of 200 by 200 becomes 200
  // by 100.
  return Rect::around(room.middle(), own * std::min(room.size.x / own.x, room.size.y / own.y));
}

bool ImageView::takePicture() {
  if (!lacksItsPicture()) return true;
  if (!scene().part<ScenePictures>().isReady(picture_)) return false;
  loadPicture();
  return true;
}

void ImageView::loadPicture() {
  try {
    sheet_ = scene().part<ScenePictures>().get(picture_);
  } catch (const std::exception& failure) {
    console::error("the picture \"" + picture_ + "\" is missing: " + failure.what());
    // Clears picture_, so a picture that fails is not tried again at each painting.
    setIcon("Missing");
  }
}

void ImageView::paint(Painter& painter, const Rect& room) {
  takePicture();
  Painter::Scope scope(painter);
  if (isGrey_) painter.grey();
  if (!icon_.empty()) return painter.icon(icon_, room.middle(), std::min(room.size.x, room.size.y), style_);
  if (!sheet_) return;
  Image image(*sheet_);
  image.border = border_;
  painter.image(image, area(room), style_);
}

}  // namespace ladle
