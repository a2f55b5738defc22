/*
 * Moves a shown value smoothly towards its target and picks the icon that fits it. Begin sets
 * image, icons and value; after that the owner calls Advance each frame, which punches the image's
 * scale when the icon changes.
 */
#include "game/presentation/hud/satisfaction_face.hpp"

#include <algorithm>
#include <cmath>

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "game/presentation/panels/pop.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle::world::inline ui {

void SatisfactionFace::Begin(ImageView& image, Emojis emojis, float value) {
  image_ = &image;
  emojis_ = std::move(emojis);
  currentValue_ = targetValue_ = value;
  valueVelocity_ = 0;
  ShowEmoji();
}

bool SatisfactionFace::Advance() {
  if (currentValue_ == targetValue_) return false;
  currentValue_ = smoothDamp(currentValue_, targetValue_, valueVelocity_, 1, float(Loop::current().clock().delta()));
  // Snaps when close, so that the equality test above can end the motion.
  if (std::abs(currentValue_ - targetValue_) < 1e-4f) currentValue_ = targetValue_;
  if (!ShowEmoji()) return true;
  // A punch still running would leave the scale off its rest size, and the new one would start
  // from there.
  KillTweens(image_->object());
  image_->object().setLocalScale({1, 1, 1});
  punchScale(image_->object(), glm::vec3(0.5f), 0.5);
  return true;
}

bool SatisfactionFace::ShowEmoji() {
  if (emojis_.empty()) return false;
  // The search stops before the last entry, so that one is the fallback: with thresholds 0.3, 0.7
  // and 1, both 0.8 and 1.2 give the third.
  auto face =
      std::find_if(emojis_.begin(), emojis_.end() - 1, [this](auto& one) { return one.first >= currentValue_; });
  if (face->second == image_->icon()) return false;
  image_->setIcon(face->second);
  return true;
}

}  // namespace ladle::world::inline ui
