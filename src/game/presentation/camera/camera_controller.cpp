/*
 * Moves and sizes the camera once a frame, from the player's gestures, a tracked target, or the
 * way back from one. LateTick settles who is in charge: tracking excludes the returns and the pull
 * of the bounds, while the shift towards the free part of the screen goes on in any case. The
 * returns live in returnSize_ and returnPlace_, which SetTrackingTarget fills and the player's own
 * zooming or dragging clears. The rig does the actual moving, and its size event informs the
 * listeners.
 */
#include "game/presentation/camera/camera_controller.hpp"

#include <algorithm>
#include <cmath>

#include <glm/glm.hpp>

#include "engine/scene/scene.hpp"
#include "engine/ui/world_touches.hpp"
#include "game/presentation/camera/camera_center_provider.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle::world::inline cameras {
namespace {

constexpr float zoomSpan = 6;         // a target's zoom is through after so many seconds, divided by its speed
constexpr float rebound = 10;         // the rate at which a view beyond its bounds comes back
constexpr float closeEnough = 0.01f;  // to a size
constexpr float lingering = 0.8f;     // seconds until it goes back at full pace: what was bought lands meanwhile

}  // namespace

CameraController::CameraController(const CameraControllerSettings& settings, Camera& camera, const Input& input,
                                   WorldTouches& touches)
    : settings_(settings),
      input_(input),
      touches_(touches),
      rig_(settings_, camera),
      gestures_(settings_, rig_),
      sizeBeforeZoom_(camera.size()),
      wheel_(touches.wheeled().add(this, &CameraController::TurnWheel)),
      dragged_(gestures_.Dragged().add([this] { returnPlace_.reset(); })) {}

// Tracking and pending returns are kept while it is inactive, and go on afterwards.
void CameraController::SetActive(bool state) {
  isActive_ = state;
  gestures_.Stop();
  if (rig_.Exists()) rig_.Pivot().setActive(state);
}

void CameraController::LateTick() {
  if (!isActive_ || !rig_.Exists()) return;
  auto seconds = float(Loop::current().clock().unscaledDelta());
  // Checked before anything uses the target, which may have been destroyed since the last frame.
  if (tracking_ && (!tracking_->target || IsPlayerTakingOver())) StopForcedTracking(KeepLockedZoom::No);

  // A finger that lands on a gliding view is there to halt it, not to tap something.
  if (gestures_.IsGliding() && !input_.touches().empty()) touches_.dropTaps();
  if (!IsLocked()) gestures_.Follow(touches_.free(), seconds);
  // Whoever zooms himself wants the view where he puts it, so both returns are dropped. During
  // tracking they are kept for its end.
  if (gestures_.IsZooming() && !tracking_) {
    returnSize_.reset();
    returnPlace_.reset();
  }
  rig_.ApproachShift(WantedShift(), EasedShare(settings_.screenPositionOffsetSpeed, seconds));
  if (tracking_) return Track(seconds);
  ReturnZoom(seconds);
  ReturnPlace(seconds);
  rig_.ApproachBounds(EasedShare(rebound, seconds));
}

// The player

bool CameraController::IsPlayerTakingOver() const {
  if (IsLocked() || input_.touches().size() != 1) return false;
  Touch::Phase phase = input_.touches().front().phase;
  return phase == Touch::Phase::Began || phase == Touch::Phase::Stationary;
}

void CameraController::TurnWheel(glm::vec2 pixel, float notches) {
  if (!isActive_ || !rig_.Exists() || IsLocked()) return;
  StopForcedTracking(KeepLockedZoom::No);
  gestures_.TurnWheel(pixel, notches);
}

Subscription CameraController::RegisterToCameraMove(std::function<void()> callback) {
  return gestures_.Dragged().add(std::move(callback));
}

// Targets

void CameraController::SetTrackingTarget(Object& target, const CameraTracking& how) {
  // While it is still on its way back, the player's own size is the one it was going to.
  if (!returnSize_) returnSize_ = rig_.Size();
  // The first place survives a chain of targets, so the view returns to where the player left it
  // and not to the target before.
  if (how.comeBack == ComeBack::No)
    returnPlace_.reset();
  else if (!returnPlace_)
    returnPlace_ = rig_.Pivot().position();
  returning_ = 0;
  gestures_.Stop();
  tracking_ = Tracking{target, how, settings_.Clamped(how.zoom.value_or(0)),
                       how.movementSpeed.value_or(settings_.defaultSpeed)};
}

// Decides where the size goes next. If he was at 5, the target's zoom is 3 and tracking stops at
// 4, Yes carries on to 3 and stays at this place, while No returns to 5.
void CameraController::StopForcedTracking(KeepLockedZoom keep) {
  if (tracking_ && keep == KeepLockedZoom::Yes) {
    returnSize_ = tracking_->zoom;
    returnPlace_.reset();
  }
  tracking_.reset();
}

void CameraController::ClearAllTargets(KeepLockedZoom keep) {
  centerProviders_.clear();
  StopForcedTracking(keep);
}

// With a null pointer it tells whether nothing is being followed.
bool CameraController::IsFollowing(const Object* followObject) const {
  return (tracking_ ? tracking_->target.get() : nullptr) == followObject;
}

// Measured on the screen, so the same distance in the world counts for more when the view is
// close.
float CameraController::DistanceToTarget(const Object& target) const {
  return glm::distance(GetCamera().toScreen(rig_.Pivot().position()), GetCamera().toScreen(target.position()));
}

void CameraController::Track(float seconds) {
  rig_.Approach(tracking_->target->position(), EasedShare(tracking_->speed, seconds));
  // At speed 3 the share is 0.5 after one second and 1 after two. It applies to what is left
  // between the present size and the target's, so the zoom gathers pace; from 1 on the size is
  // left alone.
  float share = tracking_->elapsed * tracking_->speed / zoomSpan;
  tracking_->elapsed += seconds;
  if (share < 1) rig_.SetSize(std::lerp(rig_.Size(), tracking_->zoom, share));  // last: a listener may end it
}

// Size

void CameraController::ReturnZoom(float seconds) {
  if (!returnSize_) return;
  float size = settings_.Clamped(*returnSize_);
  if (std::abs(size - rig_.Size()) < closeEnough)
    returnSize_.reset();
  else
    size = std::lerp(rig_.Size(), size, EasedShare(settings_.defaultSpeed, seconds));
  rig_.SetSize(size);
}

// Sets off gently: after 0.4 seconds the pace is half the default speed, from 0.8 on all of it.
void CameraController::ReturnPlace(float seconds) {
  if (!returnPlace_) return;
  returning_ += seconds;
  const glm::vec3 left = *returnPlace_ - rig_.Pivot().position();
  const float pace = settings_.defaultSpeed * std::min(returning_ / lingering, 1.f);
  const glm::vec3 made = rig_.Move(left * EasedShare(pace, seconds));
  // Judged only once the size has returned, because the bounds may still give way while it
  // changes. Without this test a place out of reach would be sought forever.
  const bool isHeldBack = !returnSize_ && glm::length(made) < closeEnough * 0.01f;  // by the bounds
  if (glm::length(left - made) < closeEnough || isHeldBack) returnPlace_.reset();
}

void CameraController::DropOtherZooms() {
  zoom_.kill();
  gestures_.Stop();
  // A tracked target still needs the size to which it returns at its end.
  if (!tracking_) returnSize_.reset();
}

// Calls back at once, so that a listener starts from the present size and need not wait for a
// change.
Subscription CameraController::RegisterToOrtographicSizeChange(std::function<void(float size)> callback) {
  callback(rig_.Size());
  return rig_.SizeChanged().add(std::move(callback));
}

void CameraController::TestZoom(float ortSize) {
  DropOtherZooms();
  rig_.SetSize(settings_.Clamped(ortSize));
}

// The ratio applies to the present size, unclamped: 5 with 0.8 ends at 4. The start is remembered
// for ReverseLastZoom.
void CameraController::Zoom(float ratio, float duration) {
  DropOtherZooms();
  float from = sizeBeforeZoom_ = rig_.Size();
  auto step = [this, from, ratio](float done) {
    if (rig_.Exists()) rig_.SetSize(std::lerp(from, from * ratio, done));
  };
  zoom_ = GetCamera().scene().part<Tweens>().run(*this, duration, step).realTime();
}

// Ends at the size before the last Zoom: if that was 5, a ratio of 0.8 jumps to 4 and runs back to
// 5. The ratio must not be 0. Zoom then remembers 4 as its start.
void CameraController::ReverseLastZoom(float ratio, float duration) {
  rig_.SetSize(sizeBeforeZoom_ * ratio);
  Zoom(1 / ratio, duration);
}

// The free part of the screen

void CameraController::AddCenterProvider(ICameraCenterProvider& provider) {
  // Drops dead entries and an earlier entry of the same provider, so that it moves to the end,
  // where it wins among equals.
  std::erase_if(centerProviders_, [&](auto& known) { return !known || known == &provider; });
  centerProviders_.emplace_back(provider);
}

void CameraController::RemoveCenterProvider(ICameraCenterProvider& provider) {
  if (coreProvider_ == &provider) coreProvider_ = nullptr;
  std::erase(centerProviders_, &provider);
}

void CameraController::SetCoreCenterProvider(ICameraCenterProvider& provider) {
  coreProvider_ = provider;
}

// The highest priority wins, and the later one among equals; a provider therefore also beats a
// target's point of the same priority. With the core at (0.5, 0.5), a point at (0.5, 0.75) and a
// screen of 1080 by 1920, the shift is (0, 480).
glm::vec2 CameraController::WantedShift() const {
  std::optional<glm::vec2> point = tracking_ ? tracking_->how.screenPoint : std::nullopt;
  int highest = point ? tracking_->how.screenPointPriority : 0;
  for (auto& provider : centerProviders_) {
    if (!provider || (point && provider->Priority() < highest)) continue;
    point = provider->GetScreenPoint();
    highest = provider->Priority();
  }
  if (!point) return {0, 0};
  glm::vec2 core = coreProvider_ ? coreProvider_->GetScreenPoint() : glm::vec2(0.5f);
  return (*point - core) * GetCamera().scene().screen();
}

}  // namespace ladle::world::inline cameras
