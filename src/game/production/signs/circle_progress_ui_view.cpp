/*
 * Fills a ring over a job's duration and ties it to a sign whose open animation has the same
 * length.
 */
#include "game/production/signs/circle_progress_ui_view.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/ui/gauge.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "kernel/class.hpp"

namespace ladle::world {

FIELDS(RadialTimer)
METHODS(RadialTimer, Cancel)
FIELDS_OF(CircleProgressUIView, IconedWorldUIBase, radialTimer_)
FIELDS_OF(IconedCircleProgressUIView, CircleProgressUIView, foodSprite_)

Ring& RadialTimer::Dial() const {
  return *Ref<Ring>(object().get<Ring>());
}

float RadialTimer::FillRate() const {
  return Dial().share();
}

void RadialTimer::SetTimer(float seconds) {
  // A run still going would write to the ring along with the new one.
  run_.kill();
  object().setActive(true);
  Ref<Ring> ring = Dial();
  // A duration of 0 or less shows a full ring at once, without a tween.
  ring->setShare(seconds > 0 ? 0 : 1);
  if (seconds > 0) run_ = tweenValue(*this, 0, 1, seconds, [ring](float x) { ring->setShare(x); }).ease(Ease::Linear);
}

void RadialTimer::Cancel() {
  run_.kill();
  Dial().setShare(0);
  object().setActive(false);
}

void CircleProgressUIView::StartProgressUI(float taskDuration) {
  // OpenAnim reads this, so it is set before ShowIcon.
  currentDuration_ = taskDuration;
  radialTimer_->SetTimer(taskDuration);
  ShowIcon();
}

void IconedCircleProgressUIView::StartProgressUI(float taskDuration, const std::string& recipeId) {
  StopUI();
  foodSprite_->SetIcon(recipes_->Get(recipeId).IconAddress());
  // One argument picks the base class overload, so this does not call itself.
  StartProgressUI(taskDuration);
}

}  // namespace ladle::world
