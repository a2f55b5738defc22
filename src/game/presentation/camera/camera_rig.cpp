/*
 * Slides a pivot over the floor and places its child camera relative to it. Pixels become floor
 * points at the pivot's height, and zooming moves the pivot by the difference between two such
 * points. The bounds come from curves over the camera's size, so a change of size can leave the
 * pivot outside them until ApproachBounds draws it back.
 */
#include "game/presentation/camera/camera_rig.hpp"

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/scene/object.hpp"

namespace ladle::world::inline cameras {

CameraRig::CameraRig(const CameraControllerSettings& settings, Camera& camera)
    : settings_(settings), camera_(camera), restingPlace_(camera.object().localPosition()) {}

Object& CameraRig::Pivot() const {
  return *camera_->object().parent();
}

glm::vec3 CameraRig::FloorAt(glm::vec2 pixel) const {
  return camera_->onFloor(pixel, Pivot().position().y);
}

glm::vec3 CameraRig::WithinBounds(const glm::vec3& place) const {
  float share = settings_.ShareOf(Size());
  glm::vec3 low(settings_.xThresholdMinCurve.at(share), 0, settings_.zThresholdMinCurve.at(share));
  glm::vec3 high(settings_.xThresholdMaxCurve.at(share), 0, settings_.zThresholdMaxCurve.at(share));
  glm::vec3 within = glm::clamp(place, low + boundsOffset_, high + boundsOffset_);
  return {within.x, place.y, within.z};
}

glm::vec3 CameraRig::Move(const glm::vec3& by) {
  glm::vec3 from = Pivot().position(), wanted = from + by, allowed = WithinBounds(wanted);
  // Clamped on each axis between the start and the allowed place: with an upper bound of 10, a
  // pivot at 12 that wants 13 stays at 12, and one that wants 11 gets there.
  glm::vec3 to = glm::clamp(wanted, glm::min(from, allowed), glm::max(from, allowed));
  Pivot().setPosition(to);
  return to - from;
}

void CameraRig::Approach(const glm::vec3& place, float share) {
  Pivot().setPosition(glm::mix(Pivot().position(), FloorAt(camera_->toScreen(place)), share));
}

void CameraRig::ApproachBounds(float share) {
  glm::vec3 place = Pivot().position(), within = WithinBounds(place);
  if (within != place) Pivot().setPosition(glm::mix(place, within, share));
}

void CameraRig::ApproachShift(glm::vec2 pixels, float share) {
  if (shift_ == pixels) return;
  shift_ = glm::distance(shift_, pixels) < 0.1f ? pixels : glm::mix(shift_, pixels, share);
  PlaceCamera();
}

void CameraRig::PlaceCamera() {
  Object& eye = camera_->object();
  // The camera moves against the shift, so that the pivot is seen shifted along it.
  eye.setLocalPosition(restingPlace_ - eye.localRotation() * glm::vec3(shift_ / camera_->pixelsPerUnit(), 0));
}

void CameraRig::SetSize(float size) {
  if (size == Size()) return;
  camera_->setSize(size);
  PlaceCamera();
  sizeChanged_(size);
}

void CameraRig::ZoomAround(glm::vec2 pixel, float size) {
  // Read before the size changes; Move then makes up the difference, within the bounds of the new
  // size.
  glm::vec3 kept = FloorAt(pixel);
  SetSize(settings_.Clamped(size));
  Move(kept - FloorAt(pixel));
}

}  // namespace ladle::world::inline cameras
