/*
 * Passes triggers, flags and numbers on to one Animator, which is looked up at first use and then
 * kept. The last trigger is remembered, so that callers may repeat a request without starting the
 * animation over.
 */
#include "game/agents/animator_manager.hpp"

#include "engine/motion/animator.hpp"

namespace ladle::world {

FIELDS(AnimatorManager, animator_)

Animator& AnimatorManager::GetAnimator() {
  if (!animator_) animator_ = object().getBelow<Animator>();
  return *animator_;
}

void AnimatorManager::SetTrigger(std::string_view trigger) {
  if (isLocked_ || trigger == lastTrigger_) return;
  Animator& animator = GetAnimator();
  // Also when the state is playing already: a trigger of this very frame would lead away from it.
  animator.resetTrigger(lastTrigger_);
  // Forgetting the last trigger lets the same name through later, once the animator has left this
  // state.
  if (animator.stateName() == trigger) return ResetLastTrigger();
  ResetPosition();
  animator.setTrigger(trigger);
  lastTrigger_ = trigger;
}

void AnimatorManager::SetBool(std::string_view name, bool value) {
  GetAnimator().setBool(name, value);
}

void AnimatorManager::SetParameter(std::string_view parameter, float value) {
  GetAnimator().setFloat(parameter, value);
}

void AnimatorManager::SetLayerWeight(int layer, float weight) {
  GetAnimator().setLayerWeight(layer, weight);
}

void AnimatorManager::ResetPosition() {
  Object& model = GetAnimator().object();
  // With the animator on the character itself, a reset would throw the whole character back to its
  // parent's origin.
  if (&model == &object()) return;
  model.setLocalPosition({0, 0, 0});
  model.setLocalEuler({0, 0, 0});
}

void AnimatorManager::EnableAnimator() {
  GetAnimator().setEnabled(true);
}

void AnimatorManager::DisableAnimator() {
  // The pending trigger is withdrawn and forgotten, so the same one is accepted again after
  // EnableAnimator.
  GetAnimator().resetTrigger(lastTrigger_);
  ResetLastTrigger();
  GetAnimator().setEnabled(false);
}

}  // namespace ladle::world
