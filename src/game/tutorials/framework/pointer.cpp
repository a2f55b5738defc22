/*
 * Places the tutorial's hand and plays its animations. Pointer sets position, pivot and size on
 * its own rectangle and rotation on a separate one, then looks below itself for the animation
 * component that matches the wanted enum value. That component drives a tween which poses its own
 * object, so its motion adds to where Pointer has put the hand. Ending an animation kills the
 * tween and puts the object into a resting pose, which is why Pointer clears the last one before
 * it starts another.
 */
#include "game/tutorials/framework/pointer.hpp"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/rectangle.hpp"
#include "kernel/console.hpp"

namespace ladle::world::pointing {

FIELDS(PointerAnimationMono, targetEnum_)
FIELDS_OF(PointAnimation, PointerAnimationMono, forwardOffset_, backwardsOffset_, loopEase_, loopTime_, backScale_,
          forwardScale_)
FIELDS(KeyframeData, time, position, targetScale, rotation, alpha, ease)
FIELDS_OF(GeneralPointerAnimation, PointerAnimationMono, keyframes_, looping_, loopCount_, loopType_)
FIELDS(Pointer, rotationRect_, defaultSize_)

void PointAnimation::StartAnimation() {
  // A second start without an end would otherwise leave two tweens writing the same pose.
  motion_.kill();
  Place(backwardsOffset_, backScale_);
  // The share runs from 0 to 1 and moves height and scale together: with offsets -10 and 30, a
  // share of 0.5 gives height 10. One pass takes loopTime_, so a poke out and back takes twice
  // that.
  motion_ = tweenValue(*this, 0, 1, loopTime_, [this](float share) {
    Place(std::lerp(backwardsOffset_, forwardOffset_, share), std::lerp(backScale_, forwardScale_, share));
  });
  motion_.ease(loopEase_).loops(Tween::forever, Repeat::BackAndForth);
}

void PointAnimation::EndAnimation() {
  motion_.kill();
  Place(0, 1);
}

// The height is along the parent's y axis, so the poke follows the parent's rotation. The whole
// position is overwritten, x and z with 0.
void PointAnimation::Place(float height, float scale) {
  object().setLocalPosition({0, height, 0});
  object().setLocalScale(glm::vec3(scale));
}

// Keyframes

void GeneralPointerAnimation::created() {
  // The pose and tint are taken before any animation has changed them, since EndAnimation restores
  // exactly these.
  image_ = object().get<ImageView>();
  rest_ = object().localPose();
  restColour_ = image_->tint();
}

void GeneralPointerAnimation::StartAnimation() {
  // One keyframe gives no way to move along, so the object stays as it is.
  if (keyframes_.size() < 2) return;
  motion_.kill();
  // With both ends the same, this shows the first keyframe itself.
  Show(keyframes_[0], keyframes_[0], 0);
  Sequence sequence(*this);
  for (std::size_t i = 1; i < keyframes_.size(); ++i) {
    // Times count from the start of the animation, so they must rise. Times 0.2, 0.5 and 0.9 give
    // steps of 0.5 and 0.4 seconds, the first one's 0.2 being ignored.
    const float seconds = keyframes_[i].time - (i > 1 ? keyframes_[i - 1].time : 0);
    // The step keeps an index and reads keyframes_ as it plays, so the list must not shrink
    // meanwhile.
    auto step = [this, i](float share) { Show(keyframes_[i - 1], keyframes_[i], share); };
    sequence.append(tweenValue(*this, 0, 1, seconds, step).ease(keyframes_[i].ease));
  }
  motion_ = sequence.play(scene());
  if (looping_) motion_.loops(loopCount_ < 0 ? Tween::forever : loopCount_, loopType_);
}

void GeneralPointerAnimation::EndAnimation() {
  motion_.kill();
  object().setLocalPose(rest_);
  image_->setTint(restColour_);
}

void GeneralPointerAnimation::Show(const KeyframeData& from, const KeyframeData& to, float share) {
  object().setLocalPosition({glm::mix(from.position, to.position, share), 0});
  object().setLocalScale({glm::mix(from.targetScale, to.targetScale, share), 1});
  object().setLocalEuler({0, 0, std::lerp(from.rotation, to.rotation, share)});
  // The keyframes' alpha replaces that of the resting tint and is not multiplied by it; red, green
  // and blue stay as they were.
  image_->setTint({restColour_.r, restColour_.g, restColour_.b, std::lerp(from.alpha, to.alpha, share)});
}

// The hand

Rectangle& Pointer::Room() const {
  return need<Rectangle>(object());
}

void Pointer::SetPosition(glm::vec2 position) {
  Room().setAnchoredPosition(position);
}
void Pointer::SetPivot(glm::vec2 pivot) {
  Room().setPivot(pivot);
}
void Pointer::SetSize(float size) {
  // Reckoned from defaultSize_ and not from the present size, so repeated calls don't add up: 1.5
  // of 100 by 100 is 150 by 150 each time.
  Room().setSizeDelta(defaultSize_ * size);
}
glm::vec2 Pointer::Size() const {
  return Room().sizeDelta();
}

void Pointer::SetAnimationState(PointerAnimation animation) {
  Clear();
  auto all = object().getAllBelow<PointerAnimationMono>();
  auto found = std::ranges::find(all, animation, &PointerAnimationMono::TargetAnimationEnum);
  if (found == all.end()) return;
  // Remembered before it starts, so that Clear can still end an animation whose start has thrown
  // halfway. If several match, the first one found is taken.
  lastAnimation_ = *found;
  try {
    lastAnimation_->StartAnimation();
  } catch (const std::exception& failure) {
    console::error(std::string("An error occured during executing pointer animation: ") + failure.what());
  }
}

void Pointer::Clear() {
  // The field is emptied first, so a second Clear does nothing.
  if (auto last = std::exchange(lastAnimation_, nullptr)) last->EndAnimation();
}

void Pointer::SetRotation(float angle) {
  rotationRect_->object().setLocalEuler({0, 0, angle});
}

void Pointer::SetDirection(PointDirection direction) {
  if (direction < PointDirection::Up || direction > PointDirection::UpperLeft) throw std::out_of_range("direction");
  // Directions go clockwise in steps of 45 degrees while angles go counterclockwise, hence the
  // minus: Right is 2 and gives -90.
  SetRotation(-45.f * float(direction));
}

}  // namespace ladle::world::pointing
