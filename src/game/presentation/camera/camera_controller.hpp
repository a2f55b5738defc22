#pragma once
#include <optional>
#include <vector>

#include "engine/motion/tween.hpp"
#include "game/presentation/camera/camera_gestures.hpp"
#include "game/presentation/camera/forward.hpp"
#include "game/world_core/interfaces/camera.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline cameras {

/// A world's camera: it obeys the player, or follows a target and keeps that in the free part of the screen. It moves
/// in the late tick, when everything else stands where it will be drawn.
class CameraController final : public Lifetime,
                               public ICameraController,
                               public ITutorialCamera,
                               public ICameraRegistry,
                               public ICameraTest,
                               public IZoomableCamera,
                               public ILateTickable {
 public:
  INJECTED(CameraController,
           (const CameraControllerSettings& settings, Camera& camera, const Input& input, WorldTouches& touches));

  void LateTick() override;

  void SetTrackingTarget(Object& target, const CameraTracking& how) override;
  void StopForcedTracking(KeepLockedZoom keep) override;
  void ClearAllTargets(KeepLockedZoom keep) override;
  bool IsFollowing(const Object* followObject) const override;
  bool IsLocked() const override { return tracking_ && tracking_->how.lockCamera == LockCamera::Yes; }
  float DistanceToTarget(const Object& target) const override;

  void SetActive(bool state) override;
  void OffsetCameraBounds(const glm::vec3& offset) override { rig_.SetBoundsOffset(offset); }
  Camera& GetCamera() const override { return rig_.GetCamera(); }

  Subscription RegisterToOrtographicSizeChange(std::function<void(float size)> callback) override;
  Subscription RegisterToCameraMove(std::function<void()> callback) override;

  void TestZoom(float ortSize) override;
  void Zoom(float ratio, float duration) override;
  void ReverseLastZoom(float ratio, float duration) override;

  /// The view is shifted by as much as the point of the highest provider lies from that of the core provider, or from
  /// the screen's middle.
  void AddCenterProvider(ICameraCenterProvider& provider);
  void RemoveCenterProvider(ICameraCenterProvider& provider);
  void SetCoreCenterProvider(ICameraCenterProvider& provider);

 private:
  struct Tracking {
    Ref<Object> target;
    CameraTracking how;
    float zoom, speed;
    float elapsed = 0;
  };

  bool IsPlayerTakingOver() const;
  void TurnWheel(glm::vec2 pixel, float notches);
  void Track(float seconds);
  void ReturnZoom(float seconds);
  void ReturnPlace(float seconds);
  void DropOtherZooms();
  glm::vec2 WantedShift() const;

  const CameraControllerSettings settings_;
  const Input& input_;
  WorldTouches& touches_;
  CameraRig rig_;
  CameraGestures gestures_;
  bool isActive_ = false;

  std::optional<Tracking> tracking_;
  std::optional<float> returnSize_;  // for when the tracking is over
  std::optional<glm::vec3> returnPlace_;
  float returning_ = 0;  // seconds
  float sizeBeforeZoom_;
  Tween zoom_;

  std::vector<Ref<ICameraCenterProvider>> centerProviders_;
  Ref<ICameraCenterProvider> coreProvider_;
  Subscription wheel_, dragged_;
};

}  // namespace ladle::world::inline cameras
