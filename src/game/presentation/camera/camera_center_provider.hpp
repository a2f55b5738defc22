#pragma once
#include <glm/vec2.hpp>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/presentation/camera/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline cameras {

/// Says where on the screen the camera's middle should be. Whatever implements it has a Lifetime.
class ICameraCenterProvider {
 public:
  virtual ~ICameraCenterProvider() = default;
  virtual int Priority() const = 0;
  /// From (0, 0) at the bottom left to (1, 1).
  virtual glm::vec2 GetScreenPoint() const = 0;
};

/// While it is active, the camera shows what it follows in the middle of this rectangle, also as the rectangle moves. A
/// sheet has one over the part of the screen that the sheet leaves free.
class CameraCenterProvider final : public Component, public ICameraCenterProvider {
 public:
  INJECT(CameraCenterProvider, (CameraController & controller));

  int Priority() const override { return priority_; }
  glm::vec2 GetScreenPoint() const override;

 private:
  DESCRIBED(CameraCenterProvider);
  void created() override;
  void enabled() override;
  void disabled() override;

  int priority_ = 0;
  bool isCoreCenter_ = false;  // it marks what the others are measured from, until another does
  Ref<CameraController> controller_;
  Ref<Rectangle> rectangle_;
};

}  // namespace ladle::world::inline cameras
