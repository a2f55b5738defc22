#pragma once
#include "game/world_core/interfaces/camera.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline cameras {

/// How screens and things in the world have the camera look at something, and let it go again.
class CameraManager final {
 public:
  INJECTED(CameraManager, (ICameraController & controller, const IDecorationMode* decorationMode))
      : controller_(controller), decorationMode_(decorationMode) {}

  /// Until the player touches the screen. `screenPoint` is where it is to be seen, from (0, 0) to (1, 1).
  void CameraLockActivated(Object& objectToLock, float zoom, std::optional<glm::vec2> screenPoint, float speed) {
    controller_.SetTrackingTarget(objectToLock, {LockCamera::No, zoom, speed, screenPoint});
  }
  /// As close as the camera goes.
  void CameraLockActivated(Object& objectToLock) { controller_.SetTrackingTarget(objectToLock, {}); }
  /// A show of its own accord: when it is over, or the player touches the screen, he gets his view back.
  void CameraShow(Object& star, float zoom, float speed) {
    controller_.SetTrackingTarget(star, {.zoom = zoom, .movementSpeed = speed, .comeBack = ComeBack::Yes});
  }
  /// The player cannot move the camera until the lock is deactivated, or the object is destroyed. Then he gets his view
  /// back.
  void CameraStableLock(Object& objectToLock, float zoom, std::optional<glm::vec2> screenPoint, float speed) {
    controller_.SetTrackingTarget(objectToLock, {.lockCamera = LockCamera::Yes,
                                                 .zoom = zoom,
                                                 .movementSpeed = speed,
                                                 .screenPoint = screenPoint,
                                                 .comeBack = ComeBack::Yes});
  }
  /// Whatever is followed; harmless when nothing is.
  void CameraLockDeactivated() { controller_.StopForcedTracking(KeepLockedZoom::No); }

  /// By a stable lock, or by the player while he decorates. What begins by itself, as a boost does, then leaves it
  /// alone.
  bool IsCameraTaken() const { return controller_.IsLocked() || (decorationMode_ && decorationMode_->Visibility()); }
  bool IsCameraFollowing(const Object& followObject) const { return controller_.IsFollowing(&followObject); }
  Camera& GetCamera() const { return controller_.GetCamera(); }

 private:
  ICameraController& controller_;
  const IDecorationMode* decorationMode_;
};

}  // namespace ladle::world::inline cameras
