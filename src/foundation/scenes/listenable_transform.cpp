#include "foundation/scenes/listenable_transform.hpp"

#include "kernel/class.hpp"

namespace ladle::zeph::inline util::inline transform {

CLASS_SPACE("ZephPlugins.ZephUtil.Transform")
FIELDS(ListenableTransform)

void ListenableTransform::UpdatePosition(const glm::vec3& position) {
  object().setPosition(position);
  onChange_(object());
}

void ListenableTransform::UpdateRotation(const glm::quat& rotation) {
  object().setRotation(rotation);
  onChange_(object());
}

}  // namespace ladle::zeph::inline util::inline transform
