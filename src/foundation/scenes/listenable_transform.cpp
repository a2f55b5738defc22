/*
 * Sets the object's position or rotation, then tells the calls that data names and after them the
 * subscribers from code.
 */
#include "foundation/scenes/listenable_transform.hpp"

#include "kernel/class.hpp"

namespace ladle::zeph::inline util::inline transform {

CLASS_SPACE("ZephPlugins.ZephUtil.Transform")
FIELDS(ListenableTransform, (calls_, "onChange"))

void ListenableTransform::UpdatePosition(const glm::vec3& position) {
  // Set before anyone is told, so listeners read the new position from the object.
  object().setPosition(position);
  Tell();
}

void ListenableTransform::UpdateRotation(const glm::quat& rotation) {
  object().setRotation(rotation);
  Tell();
}

void ListenableTransform::Tell() {
  for (const Call& call : calls_) call();
  onChange_(object());
}

}  // namespace ladle::zeph::inline util::inline transform
