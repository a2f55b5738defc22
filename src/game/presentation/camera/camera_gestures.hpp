#pragma once
#include <optional>
#include <span>

#include "engine/input/input.hpp"
#include "game/presentation/camera/camera_rig.hpp"

namespace ladle::world::inline cameras {

/// What the player does to the camera. One finger drags the floor along and lets it glide; two fingers or the wheel
/// zoom, and what lies between the fingers or under the pointer stays there.
class CameraGestures {
 public:
  CameraGestures(const CameraControllerSettings& settings, CameraRig& rig) : settings_(settings), rig_(rig) {}

  /// Once a frame, with the fingers that are on the world.
  void Follow(std::span<const Touch> fingers, float seconds);
  /// Forwards is closer.
  void TurnWheel(glm::vec2 pixel, float notches);
  /// Nothing goes on by itself any more.
  void Stop();

  /// By itself, and so fast that a finger which comes down only means to stop it.
  bool IsGliding() const;
  bool IsZooming() const { return isPinching_ || wheel_; }
  Event<>& Dragged() { return dragged_; }

 private:
  struct WheelZoom {
    glm::vec2 around;
    float size;
  };

  void Drag(const Touch& finger, float seconds);
  void Pinch(const Touch& first, const Touch& second);
  void Glide(float seconds);
  void FollowWheel(float seconds);

  const CameraControllerSettings& settings_;
  CameraRig& rig_;
  bool isDragging_ = false, isPinching_ = false;
  std::optional<glm::vec2> start_;  // where the only finger was when it was first followed
  float pause_ = 0;                 // seconds until a finger drags again
  glm::vec3 speed_{0};              // units a second
  std::optional<WheelZoom> wheel_;
  Event<> dragged_;
};

}  // namespace ladle::world::inline cameras
