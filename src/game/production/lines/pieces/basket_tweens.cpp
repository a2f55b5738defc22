/*
 * Plays short scale tweens, each component keeping its own in running_, which decides what a call
 * during play does.
 */
#include "game/production/lines/pieces/basket_tweens.hpp"

#include "engine/motion/object_tweens.hpp"

namespace ladle::world {

FIELDS(ProductlineBranchItemUnlockTween, punch_, duration_, vibrato_, elasticity_, targetTransform_)
FIELDS(ProductStockIconButtonTween, buttonPivot_, clickDuration_, clickedDownScale_, clickDownEase_, clickUpEase_)

Completion<> ProductlineBranchItemUnlockTween::PlayAnim() {
  // Brings the scale to its end first; otherwise the new punch would start from a half-punched
  // scale and take that for the resting one.
  running_.complete();
  running_ = punchScale(targetTransform_ ? *targetTransform_ : object(), punch_, duration_, {vibrato_, elasticity_});
  return running_.ended();
}

void ProductStockIconButtonTween::PlayButtonClick() {
  // The scale to come back to is read while the sequence is built, so a click accepted halfway
  // would make the pressed size permanent.
  if (running_.isAlive()) return;
  running_ = Sequence(*buttonPivot_)
                 .append(scaleTo(*buttonPivot_, clickedDownScale_, clickDuration_).ease(clickDownEase_))
                 .append(scaleTo(*buttonPivot_, buttonPivot_->localScale(), clickDuration_).ease(clickUpEase_))
                 .play(scene());
}

}  // namespace ladle::world
