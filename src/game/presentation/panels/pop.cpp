/*
 * Scales objects in and out of sight. Each animation first kills the object's running tweens, so
 * that a PopOut under way cannot switch off what PopIn has just shown.
 */
#include "game/presentation/panels/pop.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/scene.hpp"

namespace ladle::world::inline ui {

void KillTweens(Object& object) {
  object.scene().part<Tweens>().killAll(object);
}

void Pulse(Object& object, float scale, double seconds) {
  KillTweens(object);
  object.setLocalScale({1, 1, 1});
  scaleTo(object, {scale, scale, 1}, seconds / 2).ease(Ease::OutQuad).loops(2, Repeat::BackAndForth);
}

Tween PopIn(Object& object, double seconds) {
  KillTweens(object);
  // An object still shrinking is on and grows from its present scale instead of jumping to zero.
  if (!object.isOn()) object.setLocalScale({0, 0, 1});
  object.setActive(true);
  return scaleTo(object, {1, 1, 1}, seconds).ease(Ease::OutBack);
}

Tween PopOut(Object& object, double seconds) {
  KillTweens(object);
  return scaleTo(object, {0, 0, 1}, seconds).ease(Ease::InQuad).onComplete([&object] { object.setActive(false); });
}

}  // namespace ladle::world::inline ui
