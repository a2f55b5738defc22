/*
 * Lifts a model by height_, shrinks it to a thousandth, and lets it fall back into its pose, with
 * a short squash on landing. Play on an inactive object only notes the debt in isOwed_, which
 * enabled() settles.
 */
#include "game/production/lines/falling_model.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/object.hpp"
#include "engine/view/particle_view.hpp"

namespace ladle::world {

FIELDS(FallingModel, height_, duration_, delay_, dust_)

void FallingModel::PlayAllBelow(const Object& object) {
  for (FallingModel* drop : object.getAllBelow<FallingModel>()) drop->Play();
}

void FallingModel::enabled() {
  if (isOwed_) Play();
}

void FallingModel::Play() {
  isOwed_ = !isActive();
  if (isOwed_ || fall_.isAlive()) return;
  Object& model = object();
  // Read before the model is lifted. A call during a fall has returned above, so this is not a
  // pose in mid-air.
  const Pose rest = model.localPose();
  model.setLocalPose({rest.position + glm::vec3(0, height_, 0), rest.rotation, rest.scale * 0.001f});
  fall_ = Sequence(model)
              .wait(delay_)
              .append(moveLocalTo(model, rest.position, duration_).ease(Ease::InQuad))
              .join(scaleTo(model, rest.scale, duration_ / 2))
              .call([this] {
                if (dust_) dust_->play();
              })
              .append(scaleTo(model, rest.scale * glm::vec3(1.06f, 0.75f, 1.06f), 0.07))
              .append(scaleTo(model, rest.scale, 0.3).ease(Ease::OutBack))
              .play(scene());
}

}  // namespace ladle::world
