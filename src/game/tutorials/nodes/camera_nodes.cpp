/*
 * Steers the camera from a tutorial through the ITutorialCamera that its steps share. One step
 * sets a forced target, waits for it in the way its mode says, and then either releases the camera
 * or leaves it tracking. A camera left so is given back by the other step, which has to follow
 * later in the graph.
 */
#include "foundation/logging/logger.hpp"
#include "game/tutorials/framework/tutorial_node.hpp"
#include "game/tutorials/nodes/node_tools.hpp"
#include "game/world_core/interfaces/camera.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline tutorials {

enum class ContinueMode { OnReachedTarget, OnNearTarget, Timer, Instant };
ENUM(ContinueMode, OnReachedTarget, OnNearTarget, Timer, Instant)

/// Takes the camera to a registered object. It may stay locked there, but not at a place of the screen of its own.
class CameraTargetNode final : public TutorialFlowNode {
  DESCRIBED(CameraTargetNode);
  Task<> ExecuteTutorialNode(CancelToken token) override;
  Task<> WaitForArrival(Ref<Object> target, CancelToken token);
  // A screen centre wins over keepTrackingAfterNode_: with both set this is true, and the camera
  // is released.
  bool WillStopTracking() const { return setScreenCenter_ || !keepTrackingAfterNode_; }

  std::string key_;
  float cameraZoom_ = 5, cameraMovementSpeed_ = 1;
  bool revertZoom_ = false, keepTrackingAfterNode_ = false;
  ContinueMode continueMode_ = ContinueMode::OnReachedTarget;
  // The margin counts only for OnNearTarget, the seconds only for Timer. The distance has to fall
  // below the margin, so a distance of 2 does not end the wait at a margin of 2.
  float distanceMargin_ = 0, seconds_ = 0;
  bool setScreenCenter_ = false;
  glm::vec2 screenCenter_{0, 0};
  int priority_ = 0;

  ITutorialCamera* tutorialCamera_ = nullptr;
  WANTS(CameraTargetNode, tutorialCamera_);
};

FIELDS_OF(CameraTargetNode, TutorialFlowNode, key_, cameraZoom_, revertZoom_, cameraMovementSpeed_, continueMode_,
          distanceMargin_, seconds_, setScreenCenter_, screenCenter_, priority_, keepTrackingAfterNode_)

Task<> CameraTargetNode::ExecuteTutorialNode(CancelToken token) {
  Object& target = RegisteredObject(key_);
  CameraTracking how{.lockCamera = LockCamera::Yes,
                     .zoom = cameraZoom_,
                     .movementSpeed = cameraMovementSpeed_,
                     .comeBack = ComeBack::Yes};
  if (setScreenCenter_) {
    how.screenPoint = screenCenter_;
    how.screenPointPriority = priority_;
  }
  tutorialCamera_->SetTrackingTarget(target, how);

  // A failed wait is kept aside and not thrown on at once, so that the release below is reached on
  // both ways out.
  std::exception_ptr failure;
  try {
    co_await WaitForArrival(target, token);
  } catch (...) {
    failure = std::current_exception();
  }
  // Where tracking is kept, revertZoom_ is not read here, and the zoom is left to whatever clears
  // the target.
  if (WillStopTracking()) tutorialCamera_->StopForcedTracking(KeepLockedZoom(!revertZoom_));
  if (!failure) co_return;
  logger_->E("Couldn't reach target. CameraTargetNode {0}", {console::describe(failure)}, failure);
  std::rethrow_exception(failure);
}

Task<> CameraTargetNode::WaitForArrival(Ref<Object> target, CancelToken token) {
  // Instant matches no branch, so the step goes on in the same frame. Timer counts from the start
  // of the tracking, not from the arrival.
  if (continueMode_ == ContinueMode::OnReachedTarget)
    co_await nextFrameWhen([&] { return tutorialCamera_->ReachedTarget(*target); }, token);
  else if (continueMode_ == ContinueMode::OnNearTarget)
    co_await nextFrameWhen([&] { return tutorialCamera_->DistanceToTarget(*target) < distanceMargin_; }, token);
  else if (continueMode_ == ContinueMode::Timer)
    co_await seconds(seconds_, token);
}

/// Gives the camera back to the player.
class ClearCameraTargetNode final : public TutorialActionNode {
  DESCRIBED(ClearCameraTargetNode);
  void Act() override { tutorialCamera_->ClearAllTargets(KeepLockedZoom(!revertZoom_)); }

  bool revertZoom_ = false;
  ITutorialCamera* tutorialCamera_ = nullptr;
  WANTS(ClearCameraTargetNode, tutorialCamera_);
};
FIELDS_OF(ClearCameraTargetNode, TutorialFlowNode, revertZoom_)

}  // namespace ladle::world::inline tutorials
