#include <algorithm>
#include <cmath>

#include <glm/common.hpp>

#include "engine/motion/placement_overlay.hpp"
#include "engine/scene/camera.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "engine/scene/scene.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// Turns a head a little towards the viewer, so that faces are seen. Worked out only when somebody looks.
class Gaze final : public Component, private Placement {
 private:
  DESCRIBED(Gaze);
  void attached() override;
  void detached() override;
  void settle(Object& head) override;
  void moved(Object&, const glm::vec3&) override {}

  float most_ = 35;  // degrees to each side
  Ref<Object> body_;
  float pitch_ = -11.5f;  // tipped back
};

FIELDS(Gaze, most_, pitch_, body_)

void Gaze::attached() {
  placeAtBottom(object(), *this);
}

void Gaze::detached() {
  takeBack(object(), *this);
}

void Gaze::settle(Object& head) {
  const Camera* camera = Camera::of(scene());
  if (!camera || !body_) return;
  float away = turnBetween(yawOf(body_->forward()), yawOf(-camera->object().forward()));
  // Who walks away from the viewer looks where he goes.
  float interest = 1 - glm::smoothstep(110.f, 165.f, std::abs(away));
  head.setLocalRotation(fromEuler({pitch_, std::clamp(away * 0.62f, -most_, most_) * interest, 0}));
}

}  // namespace ladle::world
