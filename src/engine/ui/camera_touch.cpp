/*
 * Moves and zooms the camera once a frame by the touches that WorldTouches gives as free. Dragging
 * and zooming both ask which floor points lie under the pixels, then shift the middle of the view
 * to keep the floor under the fingers. These moves go through setMiddle(), which holds the bounds.
 * drag() also measures speed_, which glide() uses up once no finger is left.
 */
#include "engine/ui/camera_touch.hpp"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include <glm/glm.hpp>

#include "engine/scene/camera.hpp"
#include "engine/scene/object.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/world_touches.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle {

FIELDS(CameraTouch, lowest_, highest_, closest_, farthest_)

namespace {

constexpr float slack = 12;        // pixels that a finger moves before it drags
constexpr float friction = 4;      // how soon the view comes to rest, per second
constexpr float standstill = 0.1;  // units a second

}  // namespace

void CameraTouch::Inject(const WorldTouches& touches) {
  touches_ = &touches;
}

void CameraTouch::created() {
  camera_ = object().get<Camera>();
}

glm::vec2 CameraTouch::onFloor(glm::vec2 pixel) const {
  glm::vec3 place = camera_->onFloor(pixel);
  return {place.x, place.z};
}

glm::vec2 CameraTouch::middle() const {
  return onFloor(scene().screen() / 2.f);
}

void CameraTouch::setMiddle(glm::vec2 place) {
  glm::vec3 across = object().right();
  glm::vec2 right(across.x, across.z), ahead(-across.z, across.x);
  // The bounds count along the viewer's right and ahead, not the world's axes, so the place is
  // turned into these, clamped and turned back. With right at (1, 0), ahead is (0, 1).
  glm::vec2 seen = glm::clamp(glm::vec2(glm::dot(place, right), glm::dot(place, ahead)), lowest_, highest_);
  glm::vec2 by = right * seen.x + ahead * seen.y - middle();
  object().setPosition(object().position() + glm::vec3(by.x, 0, by.y));
}

void CameraTouch::setSize(float size) {
  camera_->setSize(std::clamp(size, closest_, farthest_));
}

void CameraTouch::lateUpdate() {
  if (!camera_) return;
  float seconds = float(Loop::current().clock().unscaledDelta());
  std::vector<Touch> down;
  for (const Touch& touch : touches_->free())
    if (touch.isDown() || touch.delta != glm::vec2(0)) down.push_back(touch);  // its last way counts too
  bool isNew = int(down.size()) != std::exchange(fingers_, int(down.size()));

  if (down.empty()) {
    isDragging_ = false;
    return glide(seconds);
  }
  if (down.size() > 1) {
    isDragging_ = true;  // the finger that stays goes on at once
    stop();
    glm::vec2 now = (down[0].position + down[1].position) / 2.f, delta = (down[0].delta + down[1].delta) / 2.f;
    float apart = glm::distance(down[0].position, down[1].position);
    float before = glm::distance(down[0].position - down[0].delta, down[1].position - down[1].delta);
    // When the number of fingers changes, the first two may be another pair, so nothing moves in
    // that frame. Distances below a pixel would make the zoom leap or divide by 0.
    if (isNew || apart < 1 || before < 1) return;
    drag(now - delta, now, seconds);
    // drag() has just measured a speed, but two fingers leave no glide behind.
    stop();
    return zoom(now, apart / before);
  }
  const Touch& finger = down[0];
  if (!isDragging_) {
    stop();  // also when it only catches the gliding view
    // Dragging begins with the next frame's delta, so the view does not jump to make up for the
    // slack.
    isDragging_ = glm::distance(finger.position, finger.start) > slack;
  } else {
    drag(finger.position - finger.delta, finger.position, seconds);
  }
}

void CameraTouch::drag(glm::vec2 from, glm::vec2 to, float seconds) {
  glm::vec2 before = middle();
  setMiddle(before + onFloor(from) - onFloor(to));
  // The finger's last moments count: who stops before letting go does not throw.
  if (seconds > 0) speed_ = glm::mix(speed_, (middle() - before) / seconds, std::min(seconds * 15, 1.f));
}

void CameraTouch::zoom(glm::vec2 around, float factor) {
  glm::vec2 kept = onFloor(around);
  // Fingers that go from 100 to 200 pixels apart give a factor of 2, which halves the size. The
  // shift below is measured after clamping, so it also fits when the size stops at its limit.
  setSize(camera_->size() / factor);
  setMiddle(middle() + kept - onFloor(around));
}

void CameraTouch::glide(float seconds) {
  if (speed_ == glm::vec2(0)) return;
  setMiddle(middle() + speed_ * seconds);
  // Exponential decay makes the slowing independent of the frame rate: after one second about 1/55
  // of the speed is left.
  speed_ *= std::exp(-friction * seconds);
  if (glm::length(speed_) < standstill) stop();
}

}  // namespace ladle
