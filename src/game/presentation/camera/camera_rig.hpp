#pragma once
#include "engine/scene/camera.hpp"
#include "game/presentation/camera/camera_settings.hpp"
#include "kernel/event.hpp"

namespace ladle::world::inline cameras {

/// How much of what is left an easing at this rate takes in so many seconds.
inline float EasedShare(float rate, float seconds) {
  return rate * seconds < 1 ? rate * seconds : 1;
}

/// A pivot that slides over the floor within its bounds, and the camera that hangs below it and looks at it.
class CameraRig {
 public:
  /// The pivot is the parent of the camera's object.
  CameraRig(const CameraControllerSettings& settings, Camera& camera);

  /// False once its scene is ending.
  bool Exists() const { return bool(camera_); }
  Camera& GetCamera() const { return *camera_; }
  Object& Pivot() const;
  void SetBoundsOffset(const glm::vec3& offset) { boundsOffset_ = offset; }

  /// What is seen at a pixel, at the pivot's height.
  glm::vec3 FloorAt(glm::vec2 pixel) const;
  /// Up to the bounds; one who stands beyond them gets no further out. Answers the way that was made.
  glm::vec3 Move(const glm::vec3& by);
  /// A share of the way to where that place is seen at the pivot, wherever the bounds are.
  void Approach(const glm::vec3& place, float share);
  void ApproachBounds(float share);
  /// A share of the way to where the pivot is seen so many pixels from the screen's middle.
  void ApproachShift(glm::vec2 pixels, float share);

  float Size() const { return camera_->size(); }
  /// As it is, also beyond the limits.
  void SetSize(float size);
  /// Within the limits. What is seen at the pixel stays there, as far as the bounds allow.
  void ZoomAround(glm::vec2 pixel, float size);
  Event<float>& SizeChanged() { return sizeChanged_; }

 private:
  glm::vec3 WithinBounds(const glm::vec3& place) const;
  void PlaceCamera();

  const CameraControllerSettings& settings_;
  Ref<Camera> camera_;
  glm::vec3 restingPlace_;  // the camera's, below the pivot
  glm::vec3 boundsOffset_{0};
  glm::vec2 shift_{0};  // pixels, so that it holds while the size changes
  Event<float> sizeChanged_;
};

}  // namespace ladle::world::inline cameras
