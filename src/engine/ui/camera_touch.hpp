#pragma once
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle {

class Camera;
class WorldTouches;

/// Lets fingers move the camera beside it over the floor. One finger drags the floor along and lets it glide; two zoom,
/// and what lies between them stays there. The middle of the view never leaves its bounds.
class CameraTouch final : public Component {
 public:
  INJECT(CameraTouch, (const WorldTouches& touches));

  /// What the middle of the view shows, as (x, z) on the floor.
  glm::vec2 middle() const;
  void setMiddle(glm::vec2 place);
  void setSize(float size);
  /// Stops where it glides.
  void stop() { speed_ = {0, 0}; }

 private:
  DESCRIBED(CameraTouch);
  void created() override;
  void lateUpdate() override;
  glm::vec2 onFloor(glm::vec2 pixel) const;
  void drag(glm::vec2 from, glm::vec2 to, float seconds);
  void zoom(glm::vec2 around, float factor);
  void glide(float seconds);

  glm::vec2 lowest_{-20, -20}, highest_{20, 20};  // where the middle may be, as the viewer sees it: (right, ahead)
  float closest_ = 4, farthest_ = 12;             // the camera's size

  const WorldTouches* touches_ = nullptr;
  Camera* camera_ = nullptr;
  int fingers_ = 0;
  bool isDragging_ = false;
  glm::vec2 speed_{0};  // units a second
};

}  // namespace ladle
