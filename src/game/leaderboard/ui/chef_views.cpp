/*
 * Hands ready-made picture data to the image views of a chef's portrait and of a world's postcard;
 * nothing is looked up here.
 */
#include "game/leaderboard/ui/chef_views.hpp"

#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "game/leaderboard/ui/leaderboard_ui_data.hpp"

namespace ladle::world::inline ui {

FIELDS(ChefPortrait, ground_, face_, photo_, flagImage_)

void ChefPortrait::Show(const ChefPicture& picture, const std::string& flagIcon) {
  ground_->setFill(picture.ground);
  face_->setIcon(picture.icon);
  // Passed on even when null, because a recycled row may still hold another chef's photo.
  photo_->setSheet(picture.downloaded);
  flagImage_->setIcon(flagIcon);
}

FIELDS(WorldPostcard, picture_, sign_)

void WorldPostcard::Show(const WorldPicture& world) {
  picture_->setPicture(world.address);
  sign_->setIcon(world.icon);
}

}  // namespace ladle::world::inline ui
