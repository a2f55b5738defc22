/*
 * Swings a target's scale between its own size and an enlarged one until stopped.
 */
#include "game/presentation/panels/scale_loop_tween_anim.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/object.hpp"

namespace ladle::world::inline ui {

FIELDS(ScaleLoopTweenAnim, animationTarget_, targetEnlargedScale_, singleEnlargeDuration_, ease_)

void ScaleLoopTweenAnim::StartAnimation() {
  // Puts the scale back first; otherwise a restart would store a half-enlarged scale as the
  // initial one.
  StopAnimation();
  initialScale_ = Target().localScale();
  loop_ = scaleTo(Target(), targetEnlargedScale_, singleEnlargeDuration_);
  loop_.ease(ease_).loops(Tween::forever, Repeat::BackAndForth);
}

void ScaleLoopTweenAnim::StopAnimation() {
  // Without a running loop, initialScale_ may never have been set.
  if (!loop_.isAlive()) return;
  loop_.kill();
  Target().setLocalScale(initialScale_);
}

}  // namespace ladle::world::inline ui
