/*
 * Takes a visitor through one stay after another, from his appearance at the spawn point to his
 * walk back there. BeginStay gives out a token that each walk checks on arrival, so the routine of
 * an older stay stops there. SetSpawnPoint has to come first, since Appear and WalkOut use its
 * point.
 */
#include "game/visitors/visitor.hpp"

#include "game/agents/animator_manager.hpp"
#include "game/agents/movement.hpp"
#include "kernel/class.hpp"
#include "kernel/random.hpp"

namespace ladle::world {

FIELDS_OF(Visitor, SingleAgent, model_)

void Visitor::SetSpawnPoint(Ref<Object> spawnPoint) {
  model_->setActive(false);
  spawnPoint_ = spawnPoint;
}

CancelToken Visitor::BeginStay() {
  // The new source is in place before the old one is cancelled, so whatever the cancelling sets
  // off already finds the new stay.
  std::exchange(stay_, CancelSource()).cancel();
  return stay_.token();
}

void Visitor::Appear() {
  GetMovement().TeleportToLocation(*spawnPoint_);
  object().setRotation(spawnPoint_->rotation());
  model_->setActive(true);
  GetAnimatorManager().ResetLastTrigger();
}

/// A walk heeds no token, but the first one of the next stay ends it.
Task<> Visitor::WalkTo(CancelToken stay, Ref<Object> point, PlainMove move) {
  GetAnimatorManager().SetTrigger("Walk");
  move.idleAction = [this] { GetAnimatorManager().SetTrigger("Idle"); };
  co_await GetMovement().MoveToLocation(point, std::move(move));
  // Keeps an outdated routine from its next step; in WalkOut it would hide a visitor who has just
  // begun a new stay.
  stay.throwIfCancelled();
}

Task<> Visitor::WalkOut(CancelToken stay) {
  co_await WalkTo(stay, spawnPoint_, {});
  model_->setActive(false);
}

Ref<Object> Visitor::NextRoamPoint(std::vector<Ref<Object>> roamPoints) {
  // With points A, B and C and B as the last target, the choice is between A and C. An empty rest
  // makes at() throw.
  std::erase(roamPoints, targetPoint_);
  return targetPoint_ = roamPoints.at(GetRandom().index(roamPoints.size()));
}

void Visitor::Show(std::string_view trigger) {
  GetAnimatorManager().SetTrigger(trigger);
  object().setRotation(fromEuler({0, 315, 0}));
}

}  // namespace ladle::world
