/*
 * Locks the camera on somebody the first time a boost is used, and afterwards acts only while it
 * still follows the one in followed_.
 */
#include "game/boosts/shows/first_use_camera.hpp"

#include "game/economy/boosts/boost_accessors.hpp"
#include "game/presentation/camera/camera_manager.hpp"

namespace ladle::world {

void FirstUseCamera::Follow(BoostId boost, Object& star) {
  if (WasUsed(boost)) return;
  // Noted before the camera is asked, so a first use that happens while a screen holds the camera
  // counts as well.
  boosts_.BoostUsedForFirstTime(std::string(enumName(boost)));
  if (!camera_.IsCameraTaken()) Lock(star);
}

void FirstUseCamera::HandOver(Object& next) {
  if (IsFollowing()) Lock(next);
}

void FirstUseCamera::Release() {
  if (IsFollowing()) camera_.CameraLockDeactivated();
  followed_ = nullptr;
}

bool FirstUseCamera::IsFollowing() const {
  return followed_ && camera_.IsCameraFollowing(*followed_);
}

void FirstUseCamera::Lock(Object& star) {
  constexpr float size = 11, speed = 4;  // near, but with those round him
  followed_ = star;
  camera_.CameraShow(star, size, speed);
}

bool FirstUseCamera::WasUsed(BoostId boost) const {
  switch (boost) {
    case BoostId::CookBoost:
      return boosts_.CookBoostUsed();
    case BoostId::VIPBoost:
      return boosts_.VIPBoostUsed();
    case BoostId::JukeboxBoost:
      return boosts_.JukeboxBoostUsed();
    case BoostId::StockBoost:
      return boosts_.StockBoostUsed();
    // Other boosts count as used, so Follow does nothing for them.
    default:
      return true;
  }
}

}  // namespace ladle::world
