#pragma once
#include <glm/vec2.hpp>

#include "engine/motion/ease.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline cameras {

/// How a world's camera feels, and how far it goes.
struct CameraControllerSettings {
  // Easing: shares of what is left, each second.
  float defaultSpeed = 5;               // towards a target, and back to the size before it
  float screenPositionOffsetSpeed = 5;  // towards the free part of the screen

  // Dragging, and the glide after it: units and seconds.
  float dragThreshold = 10;  // pixels that a finger may tremble
  float maxMovementSpeed = 20, deceleration = 40;
  Curve decelerationCurve = Curve::level(1);  // a factor, by the share of the highest speed
  float inputDelay = 0;                       // no drag so soon after the last

  // Zooming
  glm::vec2 cameraSizeThreshold{4, 12};  // the smallest and the largest size
  float zoomToMoveTime = 0.1f;           // no drag so soon after a pinch
  float wheelZoom = 1.15f;               // a factor for each notch

  // Where the middle of the view may be in its world, from the smallest size (0) to the largest (1).
  Curve xThresholdMinCurve, xThresholdMaxCurve, zThresholdMinCurve, zThresholdMaxCurve;

  float Clamped(float size) const;
  /// 0 at the smallest size, 1 at the largest.
  float ShareOf(float size) const;
  DESCRIBED(CameraControllerSettings);
};

}  // namespace ladle::world::inline cameras
