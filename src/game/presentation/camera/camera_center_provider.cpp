/*
 * Registers a rectangle's middle with the camera controller as long as the component is enabled. A
 * core centre takes a slot of its own there and is not withdrawn on disabling.
 */
#include "game/presentation/camera/camera_center_provider.hpp"

#include <stdexcept>

#include "engine/scene/scene.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/presentation/camera/camera_controller.hpp"

namespace ladle::world::inline cameras {

FIELDS(CameraCenterProvider, priority_, isCoreCenter_)

void CameraCenterProvider::Inject(CameraController& controller) {
  controller_ = controller;
}

void CameraCenterProvider::created() {
  rectangle_ = object().get<Rectangle>();
  if (!rectangle_) throw std::logic_error("CameraCenterProvider cannot work without a rect transform");
}

void CameraCenterProvider::enabled() {
  if (!rectangle_ || !controller_) return;
  if (isCoreCenter_)
    controller_->SetCoreCenterProvider(*this);
  else
    controller_->AddCenterProvider(*this);
}

void CameraCenterProvider::disabled() {
  if (controller_ && !isCoreCenter_) controller_->RemoveCenterProvider(*this);
}

// The pivot is the local origin: with pivot (0, 0) and size 200 by 100 the middle is (100, 50).
// The lower limit of 1 prevents a division by zero on an empty screen.
glm::vec2 CameraCenterProvider::GetScreenPoint() const {
  glm::vec2 middle = (0.5f - rectangle_->pivot()) * rectangle_->size();
  return Canvas::toScreen(object(), middle) / glm::max(scene().screen(), 1.f);
}

}  // namespace ladle::world::inline cameras
