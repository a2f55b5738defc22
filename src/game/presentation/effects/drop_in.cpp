/*
 * Lifts a thing above its resting pose, shrinks it to almost nothing, and plays a sequence that
 * drops it, squashes it and lets it spring back. FallingModel starts this for its own object, at
 * once or, if it is inactive when asked, as soon as it is enabled.
 */
#include "game/presentation/effects/drop_in.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/view/particle_view.hpp"

namespace ladle::world {

FIELDS(FallingModel, delay_)

Tween DropIn(Object& thing, double delay) {
  constexpr float height = 1.5f;
  constexpr double fallSeconds = 0.22;
  // The pose at the time of the call is where the fall ends. A second call during a fall would
  // take a raised pose for it, which is why Play checks that fall_ is over.
  const Pose rest = thing.localPose();
  thing.setLocalPose({rest.position + glm::vec3(0, height, 0), rest.rotation, rest.scale * 0.001f});
  return Sequence(thing)
      .wait(delay)
      .append(moveLocalTo(thing, rest.position, fallSeconds).ease(Ease::InQuad))
      .join(scaleTo(thing, rest.scale, fallSeconds / 2))
      .call([&thing] {
        if (Object* dust = thing.find("Dust")) need<ParticleView>(*dust).play();
      })
      .append(scaleTo(thing, rest.scale * glm::vec3(1.12f, 0.8f, 1.12f), 0.08))
      .append(scaleTo(thing, rest.scale, 0.27).ease(Ease::OutBack))
      .play(thing.scene());
}

void FallingModel::PlayAllBelow(const Object& object) {
  for (FallingModel* drop : object.getAllBelow<FallingModel>()) drop->Play();
}

void FallingModel::enabled() {
  if (isOwed_) Play();
}

void FallingModel::Play() {
  isOwed_ = !isActive();
  if (!isOwed_ && !fall_.isAlive()) fall_ = DropIn(object(), delay_);
}

}  // namespace ladle::world
