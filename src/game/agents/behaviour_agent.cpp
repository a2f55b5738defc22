/*
 * Joins a character's behaviours to its Movement. New behaviours pass a check against the list of
 * available types before they reach the BehaviourSystem, and the moves they ask for are handed to
 * the Movement on the same object.
 */
#include "game/agents/behaviour_agent.hpp"

#include <string>

#include "game/agents/movement.hpp"
#include "kernel/console.hpp"
#include "kernel/contains.hpp"

namespace ladle::world {

FIELDS(BehaviourAgent, availableBehaviours_)

bool BehaviourAgent::HasBehaviour(BehaviourType behaviourType) const {
  return contains(availableBehaviours_, behaviourType);
}

bool BehaviourAgent::AddNewBehaviour(std::shared_ptr<IBehaviour> behaviour, InterruptionType interruptionType) {
  // A refused behaviour is not queued for later: the caller gets false and must not count on its
  // hooks.
  if (!HasBehaviour(behaviour->GetBehaviourType())) {
    console::warn("This agent doesnt contain behaviour type " + std::string(enumName(behaviour->GetBehaviourType())));
    return false;
  }
  system_.AddBehaviour(std::move(behaviour), interruptionType);
  return true;
}

Movement& BehaviourAgent::GetMovement() const {
  // Needs a Movement on the object. BaseBehaviour asks CanWalk before its moves; other callers
  // must see to it themselves.
  return *Ref<Movement>(object().get<Movement>());
}

bool BehaviourAgent::CanWalk() const {
  // Only asks whether there is a Movement, so it stays true after ChangeMobility(false).
  return object().get<Movement>();
}

Task<> BehaviourAgent::LerpToLocation(Ref<Object> target, float duration, Easing curve) {
  return GetMovement().LerpToLocation(target, duration, std::move(curve));
}

Task<> BehaviourAgent::MoveTo(CancelToken token, Ref<Object> target, AnimatedMove move) {
  return GetMovement().MoveToLocation(token, target, std::move(move));
}

Task<> BehaviourAgent::MoveTo(Ref<Object> target, PlainMove move) {
  return GetMovement().MoveToLocation(target, std::move(move));
}

void BehaviourAgent::ChangeMobility(bool canMove) {
  GetMovement().ChangeMobility(canMove);
}

}  // namespace ladle::world
