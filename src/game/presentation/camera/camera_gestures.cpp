#include "game/presentation/camera/camera_gestures.hpp"

#include <cmath>
#include <utility>

#include <glm/glm.hpp>

namespace ladle::world::inline cameras {
namespace {

// Rates of easing
constexpr float forgetting = 15;  // of a drag's speed: who stops before letting go does not throw
constexpr float wheeling = 14;

constexpr float swift = 0.8f;  // times half of the view's height a second
constexpr float nearby = 40;   // pixels

}  // namespace

void CameraGestures::Follow(std::span<const Touch> fingers, float seconds) {
  pause_ = std::max(pause_ - seconds, 0.f);
  const bool hasPinched = std::exchange(isPinching_, fingers.size() == 2);
  if (fingers.size() != 1)
    start_.reset();
  else if (hasPinched)
    start_ = fingers.front().position - fingers.front().delta;
  if (fingers.empty()) {
    isDragging_ = false;
    Glide(seconds);
  } else if (fingers.size() == 1) {
    Drag(fingers[0], seconds);
  } else if (isPinching_) {
    Pinch(fingers[0], fingers[1]);
  }
  FollowWheel(seconds);
}

void CameraGestures::Stop() {
  speed_ = {0, 0, 0};
  wheel_.reset();
  start_.reset();
}

bool CameraGestures::IsGliding() const {
  return !isDragging_ && glm::length(speed_) > swift * rig_.Size();
}

void CameraGestures::Drag(const Touch& finger, float seconds) {
  if (finger.phase == Touch::Phase::Began) isDragging_ = false;
  if (!start_ || finger.phase == Touch::Phase::Began) {
    // One that a sign has just let go of began there; one that comes from a screen that has gone begins here.
    const bool isNear = glm::distance(finger.start, finger.position) < nearby;
    start_ = isNear ? finger.start : finger.position - finger.delta;
  }
  if (!isDragging_ || finger.phase == Touch::Phase::Cancelled) speed_ = {0, 0, 0};  // it catches a gliding view
  if (pause_ > 0) return;
  glm::vec2 from = isDragging_ ? finger.position - finger.delta : *start_;
  if (!isDragging_ && glm::distance(from, finger.position) <= settings_.dragThreshold) return;
  isDragging_ = true;

  glm::vec3 made(0);
  if (from != finger.position) {
    dragged_();
    made = rig_.Move(rig_.FloorAt(from) - rig_.FloorAt(finger.position));
  }
  if (seconds > 0) speed_ = glm::mix(speed_, made / seconds, EasedShare(forgetting, seconds));
  if (!finger.isDown()) pause_ = settings_.inputDelay;
}

void CameraGestures::Pinch(const Touch& first, const Touch& second) {
  Stop();
  isDragging_ = true;  // the finger that stays goes on from where it is
  pause_ = settings_.zoomToMoveTime;
  float apart = glm::distance(first.position, second.position);
  float before = glm::distance(first.position - first.delta, second.position - second.delta);
  if (apart < 1 || before < 1) return;
  glm::vec2 middle = (first.position + second.position) / 2.f, delta = (first.delta + second.delta) / 2.f;
  rig_.Move(rig_.FloorAt(middle - delta) - rig_.FloorAt(middle));
  rig_.ZoomAround(middle, rig_.Size() * before / apart);
}

void CameraGestures::Glide(float seconds) {
  float length = glm::length(speed_);
  if (length == 0 || seconds == 0) return;
  float speed = std::min(length, settings_.maxMovementSpeed);
  glm::vec3 made = rig_.Move(speed_ / length * speed * seconds);
  float slower = settings_.decelerationCurve.at(speed / settings_.maxMovementSpeed) * settings_.deceleration * seconds;
  speed_ = made / seconds * std::max(1 - slower / speed, 0.f);  // what the bounds have stopped is over
}

void CameraGestures::TurnWheel(glm::vec2 pixel, float notches) {
  float from = wheel_ ? wheel_->size : rig_.Size();
  wheel_ = WheelZoom{pixel, settings_.Clamped(from * std::pow(settings_.wheelZoom, -notches))};
}

void CameraGestures::FollowWheel(float seconds) {
  if (!wheel_) return;
  auto [around, size] = *wheel_;
  if (std::abs(size - rig_.Size()) < 0.005f)
    wheel_.reset();
  else
    size = std::lerp(rig_.Size(), size, EasedShare(wheeling, seconds));
  rig_.ZoomAround(around, size);
}

}  // namespace ladle::world::inline cameras
