/*
 * Turns a head part of the way from where the body faces towards the camera, keeping the pitch it
 * had when created; without a camera or a body the head is left alone.
 */
#include "game/room/gaze.hpp"

#include <algorithm>
#include <cmath>

#include <glm/common.hpp>

#include "engine/scene/camera.hpp"
#include "engine/scene/scene.hpp"

namespace ladle::room {

FIELDS(Gaze, most_, body_)

void Gaze::created() {
  pitch_ = toEuler(object().localRotation()).x;
  object().setPlacement(this);
}

void Gaze::settle(Object& head) {
  const Camera* camera = Camera::of(scene());
  if (!camera || !body_) return;
  float away = turnBetween(yawOf(body_->forward()), yawOf(-camera->object().forward()));
  // Who walks away from the viewer looks where he goes.
  float interest = 1 - glm::smoothstep(110.f, 165.f, std::abs(away));
  // An `away` of 40 asks for 24.8, limited by `most_`. Halfway through the fade, at 137.5, half of
  // the limited turn is left, and from 165 on none.
  head.setLocalRotation(fromEuler({pitch_, std::clamp(away * 0.62f, -most_, most_) * interest, 0}));
}

}  // namespace ladle::room
