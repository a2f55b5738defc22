/*
 * Gives a walking character its speed, its idle offset and the glow of a boost. Speed goes on to
 * the Movement on the same object, the idle offset to the AnimatorManager. The glow is driven by a
 * single tweener_, whose setters turn a share from 0 to 1 into a colour and an opacity that Glow
 * puts on the mesh views.
 */
#include "game/agents/agent.hpp"

#include <cmath>

#include "engine/motion/object_tweens.hpp"
#include "engine/view/mesh_view.hpp"
#include "game/agents/animator_manager.hpp"
#include "game/agents/movement.hpp"
#include "kernel/random.hpp"

namespace ladle::world {

FIELDS(Agent, idleOffsetParameterName_, maxIdleOffsetValue_)
FIELDS_OF(SingleAgent, Agent, animatorManager_, renderers_, originalColor_, boostColor_, originalOpacity_,
          boostBeginOpacity_, boostOpacity_, loopDuration_, easyType_)

Movement& Agent::GetMovement() const {
  return *Ref<Movement>(object().get<Movement>());
}

void Agent::SetSpeed(float speed, float time) {
  GetMovement().SetMovementSpeed(speed, time).forget();
}

void Agent::RandomizeIdleOffset(AnimatorManager& animations) {
  animations.SetParameter(idleOffsetParameterName_, random_->between(0.f, maxIdleOffsetValue_));
}

AnimatorManager& SingleAgent::GetAnimatorManager() {
  if (!animatorManager_) animatorManager_ = object().get<AnimatorManager>();
  return *animatorManager_;
}

void SingleAgent::StartBoostLook() {
  // Pulse and fade share this tween, so the running one has to go first, or both would set the
  // flash.
  tweener_.kill();
  tweener_ = tweenValue(*this, 0, 1, loopDuration_, [this](float x) { TweenBoostSetter(x); });
  tweener_.ease(easyType_).loops(Tween::forever, Repeat::BackAndForth);
}

void SingleAgent::EndBoostLook() {
  tweener_.kill();
  tweener_ = tweenValue(*this, 0, 1, loopDuration_, [this](float x) { TweenOriginalSetter(x); }).ease(easyType_);
}

void SingleAgent::TweenBoostSetter(float x) {
  Glow(x, boostBeginOpacity_ + (boostOpacity_ - originalOpacity_) * x);
}

// Runs the share backwards: at x = 0.25 the colour is still 0.75 boosted, and the default opacity
// is 0.2625.
void SingleAgent::TweenOriginalSetter(float x) {
  Glow(1 - x, std::lerp(boostOpacity_, originalOpacity_, x));
}

void SingleAgent::Glow(float share, float opacity) {
  // Collected once and then kept: mesh views added after the first glow are not picked up.
  if (renderers_.empty())
    for (MeshView* view : object().getAllBelow<MeshView>()) renderers_.emplace_back(view);
  Colour glow{std::lerp(originalColor_.r, boostColor_.r, share), std::lerp(originalColor_.g, boostColor_.g, share),
              std::lerp(originalColor_.b, boostColor_.b, share), opacity};
  for (auto& renderer : renderers_)
    if (renderer) renderer->setFlash(glow);
}

}  // namespace ladle::world
