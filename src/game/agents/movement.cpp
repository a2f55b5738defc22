/*
 * Brings a character to a target by walking, sliding or teleporting, and turns him to face as the
 * target does. Each walk or slide to a target first ends the one before through move_, whose token
 * tells it when a newer one has taken over. A walk then sets off the PathFollower and waits for
 * arrival_, which the follower's signals complete. Code after a wait or a callback checks the
 * token again, because another move may have begun meanwhile.
 */
#include "game/agents/movement.hpp"

#include <stdexcept>

#include <glm/geometric.hpp>

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/scene.hpp"
#include "engine/world/path_walker.hpp"
#include "game/agents/animator_manager.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS(Movement, rotateDuration_, rotationSpeedMultiplier_)

namespace {

void trigger(const Object& character, std::string_view name) {
  // Characters without an AnimatorManager walk all the same, only without the animation.
  if (auto* animations = character.get<AnimatorManager>()) animations->SetTrigger(name);
}

}  // namespace

void Movement::created() {
  listening_ += Follower().reached.add([this] { DestinationReached(); });
  listening_ += Follower().cameClose.add([this] { DestinationClose(); });
}

PathFollower& Movement::Follower() const {
  auto* walker = object().get<PathWalker>();
  if (!walker) throw std::logic_error(object().path() + " has no PathWalker");
  return walker->follower();
}

// Walking

Task<> Movement::MoveToLocation(CancelToken token, Ref<Object> target, AnimatedMove move) {
  CancelToken own = EndLastMove();
  if (own.isCancelled()) co_return;
  Completion<> arrival = SetOff(target, true);
  const PathGrid& grid = scene().part<Ground>().grid();
  // The walk animation waits until the ground has a version, so he does not step on the spot
  // before there is a grid.
  co_await when([&grid] { return grid.version() > 0; }, token);
  if (move.walkAnimation) trigger(object(), "Walk");

  // Ends the wait for a newer move as well as for the caller's own cancelling.
  CancelSource either{own, token};
  if (!co_await arrival.endedBy(either.token()).quietly() || either.isCancelled()) co_return;
  if (move.stopAction) move.stopAction();
  // The stop action may have sent him elsewhere, and settling now would pull him back to the old
  // target.
  if (own.isCancelled()) co_return;
  SettleOnTarget();
  if (move.idleAnimation) trigger(object(), "Idle");
  co_await LookAtTarget(own, target);
}

Task<> Movement::MoveToLocation(Ref<Object> target, PlainMove move) {
  CancelToken own = EndLastMove();
  if (own.isCancelled()) co_return;
  Completion<> arrival = SetOff(target, !move.continueBeforeReach);
  if (!co_await arrival.endedBy(own).quietly()) co_return;
  if (move.stopAction) move.stopAction();
  if (own.isCancelled()) co_return;
  if (!move.continueBeforeReach) SettleOnTarget();  // else he would leap over the last unit
  if (move.idleAction) move.idleAction();
  if (!move.rotate) co_return;
  // A turn cut short by a newer move ends this one quietly. The animated move lets the exception
  // through to its caller.
  try {
    co_await LookAtTarget(own, target);
  } catch (const OperationCancelled&) {
  }
}

/// Answers the new move's token. Whoever waited for the last one goes on in here, and may cancel that already.
CancelToken Movement::EndLastMove() {
  // The new source must be in place before the old one is cancelled: a waiter that starts another
  // move in there then cancels this one, and the newest wins.
  CancelSource last = std::exchange(move_, CancelSource());
  CancelToken own = move_.token();
  last.cancel();
  // Skipped when overtaken, or it would kill the tweens of the newer move.
  if (!own.isCancelled()) scene().part<Tweens>().killAll(object());
  return own;
}

Completion<> Movement::SetOff(Ref<Object> target, bool needsToReach) {
  target_ = target;
  arrival_ = {};
  PathFollower& follower = Follower();
  follower.setEnabled(bool(target));
  follower.setNeedsToReachDestination(needsToReach);
  follower.clearCloseToDestination();
  if (target) {
    follower.setDestination(target->position());
    follower.search();
  }
  // One who may not move never gets a signal from the follower, so his arrival is complete at once
  // and nobody waits for ever.
  if (!follower.canMove()) arrival_.set();
  return arrival_;
}

/// Places seldom move, so that is only looked at where the way ends.
bool Movement::FollowsMovedTarget() {
  PathFollower& follower = Follower();
  // A target that has moved by 0.01 or more becomes the new destination, and the arrival stays
  // open for another round.
  if (!target_ || glm::distance(target_->position(), follower.destination().value_or(glm::vec3(0))) < 0.01f)
    return false;
  follower.setDestination(target_->position());
  follower.clearCloseToDestination();
  return true;
}

bool Movement::SettleOnTarget() {
  // Too far away he is left standing, as after ChangeMobility(false) has ended his walk halfway.
  if (!target_ || glm::distance(object().position(), target_->position()) > PathGrid::reach) return false;
  object().setPosition(target_->position());
  Follower().setEnabled(false);
  return true;
}

void Movement::DestinationReached() {
  if (!FollowsMovedTarget() && SettleOnTarget()) arrival_.set();
}

void Movement::DestinationClose() {
  if (!FollowsMovedTarget()) arrival_.set();
}

void Movement::ChangeMobility(bool canMove) {
  Follower().setCanMove(canMove);
  if (canMove) return;
  Follower().setEnabled(false);
  // Whoever waits for the walk goes on as if he had arrived, though he stands where he was
  // stopped.
  arrival_.set();
}

// Without walking

Task<> Movement::LerpToLocation(Ref<Object> target, float duration, Easing curve) {
  CancelToken own = EndLastMove();
  // The position is read once, so a target that moves during the slide is not followed.
  if (!own.isCancelled()) co_await LerpToLocation(own, target->position(), duration, std::move(curve));
}

Task<> Movement::LerpToLocation(CancelToken token, glm::vec3 position, float duration, Easing curve) {
  // The follower would otherwise steer the same object that the slide is moving.
  Follower().setEnabled(false);
  Tween slide = moveTo(object(), position, duration).ease(std::move(curve));
  if (!co_await slide.ended().endedBy(token).quietly()) slide.kill();
  if (isEnding()) throw OperationCancelled{};  // or his behaviour would go on in a world that is closing
}

void Movement::TeleportToLocation(const glm::vec3& position) {
  // A slide or turn still running would drag him away from the new place.
  scene().part<Tweens>().killAll(object());
  Follower().teleport(position);
}

Task<> Movement::LookAtTarget(CancelToken token, Ref<Object> target) {
  if (!target) co_return;
  // Takes over the direction the target faces, not the direction towards it. From 90 with a
  // difference of -40, half the share gives 70.
  float from = yawOf(object().forward()), by = turnBetween(from, yawOf(target->forward()));
  Tween turn = scene().part<Tweens>().run(object(), rotateDuration_, [&body = object(), from, by](float share) {
    body.setRotation(fromEuler({0, from + by * share, 0}));
  });
  if (co_await turn.ease(Ease::InOutSine).ended().endedBy(token).quietly()) co_return;
  turn.kill();
  throw OperationCancelled{};
}

Task<> Movement::SetMovementSpeed(float speed, float duration) {
  PathFollower& follower = Follower();
  // Starts from the speeds he has now, so a change in the middle of another does not jump. From 2
  // to 4, half the share gives 3.
  auto set = [&follower, speed, turning = speed * rotationSpeedMultiplier_, from = follower.speed(),
              turningFrom = follower.rotationSpeed()](float share) {
    follower.setSpeed(glm::mix(from, speed, share));
    follower.setRotationSpeed(glm::mix(turningFrom, turning, share));
  };
  // Without a duration the final values are set straight away; after a tween the same call makes
  // sure they are exact.
  if (duration > 0) co_await tweenValue(*this, 0, 1, duration, set).ease(Ease::Linear).ended();
  set(1);
}

}  // namespace ladle::world
