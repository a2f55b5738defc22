#pragma once
#include "engine/motion/ease.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "game/agents/forward.hpp"
#include "game/agents/moves.hpp"
#include "kernel/completion.hpp"
#include "kernel/describe.hpp"

namespace ladle {
class PathFollower;
}

namespace ladle::world {

/// Brings a character somewhere, by the PathWalker beside it. Each move or slide to a target ends the one before it,
/// quietly and at once. Who cannot come within one unit of his target, or has none, waits until he is sent elsewhere.
class Movement final : public Component {
 public:
  /// When the token is cancelled he walks on, but nobody waits. A later move during the final turn cancels the task.
  Task<> MoveToLocation(CancelToken token, Ref<Object> target, AnimatedMove move = {});
  Task<> MoveToLocation(Ref<Object> target, PlainMove move);
  /// In a straight line.
  Task<> LerpToLocation(Ref<Object> target, float duration, Easing curve);
  Task<> LerpToLocation(CancelToken token, glm::vec3 position, float duration, Easing curve);
  void TeleportToLocation(const Object& target) { TeleportToLocation(target.position()); }
  void TeleportToLocation(const glm::vec3& position);

  /// Turns him to face the same way as the target does.
  Task<> LookAtTarget() { return LookAtTarget(move_.token(), target_); }
  Task<> LookAtTarget(CancelToken token, Ref<Object> target);
  float RotateDuration() const { return rotateDuration_; }

  /// Changes do not end each other: the one that ends last leaves its speed.
  Task<> SetMovementSpeed(float speed, float duration);
  /// Who cannot move any more ends his move where he stands.
  void ChangeMobility(bool canMove);
  PathFollower& Follower() const;

 private:
  DESCRIBED(Movement);
  void created() override;
  CancelToken EndLastMove();
  Completion<> SetOff(Ref<Object> target, bool needsToReach);
  bool FollowsMovedTarget();
  bool SettleOnTarget();
  void DestinationReached();
  void DestinationClose();

  float rotateDuration_ = 0.25f;
  float rotationSpeedMultiplier_ = 160;  // degrees a second for each unit a second

  Ref<Object> target_;
  CancelSource move_;
  Completion<> arrival_;
  Subscriptions listening_;
};

}  // namespace ladle::world
