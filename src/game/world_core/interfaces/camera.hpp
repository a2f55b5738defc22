#pragma once
#include <functional>
#include <optional>

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include "engine/forward.hpp"
#include "kernel/event.hpp"

/// A world's camera, as its different users see it. Sizes are those of Camera::size(), times are unscaled, and points
/// of the screen go from (0, 0) at the bottom left to (1, 1).
namespace ladle::world::inline cameras {

enum class LockCamera : bool { No, Yes };
enum class KeepLockedZoom : bool { No, Yes };
enum class ComeBack : bool { No, Yes };

/// How the camera follows something.
struct CameraTracking {
  /// Without a lock, the player's next touch ends it.
  LockCamera lockCamera = LockCamera::No;
  std::optional<float> zoom{};             // the size; the smallest if none
  std::optional<float> movementSpeed{};    // shares of the way a second
  std::optional<glm::vec2> screenPoint{};  // where it is to be seen, unless a centre provider ranks higher
  int screenPointPriority = -1;
  /// Afterwards the view glides back to where the player had it, unless he drags or zooms it himself.
  ComeBack comeBack = ComeBack::No;
};

class ITrackingCamera {
 public:
  virtual ~ITrackingCamera() = default;
  /// Takes the place of what was followed before. It ends by itself when the target is destroyed.
  virtual void SetTrackingTarget(Object& target, const CameraTracking& how) = 0;
  /// Lets go of whatever is followed, and returns to the view before the first target, unless it keeps this one.
  virtual void StopForcedTracking(KeepLockedZoom keep) = 0;
};

class ICameraController : public virtual ITrackingCamera {
 public:
  /// It does nothing, and shows nothing, until it is active.
  virtual void SetActive(bool state) = 0;
  /// Where the world stands.
  virtual void OffsetCameraBounds(const glm::vec3& offset) = 0;
  /// For nullptr: whether nothing is followed.
  virtual bool IsFollowing(const Object* followObject) const = 0;
  /// Whether what is followed is kept from the player's touches.
  virtual bool IsLocked() const = 0;
  virtual Camera& GetCamera() const = 0;
};

class ITutorialCamera : public virtual ITrackingCamera {
 public:
  /// Forgets all centre providers too.
  virtual void ClearAllTargets(KeepLockedZoom keep) = 0;
  /// In pixels.
  virtual float DistanceToTarget(const Object& target) const = 0;
  bool ReachedTarget(const Object& target) const { return DistanceToTarget(target) < 1; }
};

class ICameraRegistry {
 public:
  virtual ~ICameraRegistry() = default;
  /// Calls back at once, and whenever the size changes.
  virtual Subscription RegisterToOrtographicSizeChange(std::function<void(float size)> callback) = 0;
  /// Calls back in each frame in which the player drags the floor.
  virtual Subscription RegisterToCameraMove(std::function<void()> callback) = 0;
};

/// For developers.
class ICameraTest {
 public:
  virtual ~ICameraTest() = default;
  virtual void TestZoom(float ortSize) = 0;
};

class IZoomableCamera {
 public:
  virtual ~IZoomableCamera() = default;
  /// To so many times the present size, also beyond the player's limits.
  virtual void Zoom(float ratio, float duration) = 0;
  /// From where that zoom led, back to the size before it.
  virtual void ReverseLastZoom(float ratio, float duration) = 0;
};

}  // namespace ladle::world::inline cameras
