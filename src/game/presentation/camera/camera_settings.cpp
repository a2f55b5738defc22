/*
 * Describes the camera's settings and does the arithmetic on its size limits.
 */
#include "game/presentation/camera/camera_settings.hpp"

#include <glm/common.hpp>

namespace ladle::world::inline cameras {

FIELDS(CameraControllerSettings, defaultSpeed, screenPositionOffsetSpeed, dragThreshold, maxMovementSpeed, deceleration,
       decelerationCurve, inputDelay, cameraSizeThreshold, zoomToMoveTime, wheelZoom, xThresholdMinCurve,
       xThresholdMaxCurve, zThresholdMinCurve, zThresholdMaxCurve)

float CameraControllerSettings::Clamped(float size) const {
  return glm::clamp(size, cameraSizeThreshold.x, cameraSizeThreshold.y);
}

float CameraControllerSettings::ShareOf(float size) const {
  float range = cameraSizeThreshold.y - cameraSizeThreshold.x;
  // Not clamped: with limits of 4 and 12, size 8 gives 0.5 and size 14 gives 1.25. Equal limits
  // give 0 instead of a division by zero.
  return range > 0 ? (size - cameraSizeThreshold.x) / range : 0;
}

}  // namespace ladle::world::inline cameras
