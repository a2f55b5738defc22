#pragma once
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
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

}  // namespace ladle::world
