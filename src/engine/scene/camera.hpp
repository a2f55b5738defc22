#pragma once
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include "engine/scene/component.hpp"
#include "engine/space/ray.hpp"
#include "kernel/describe.hpp"

namespace ladle {

/// Looks at its scene along its object's forward axis, without perspective. Screen positions are pixels from the bottom
/// left corner.
class Camera final : public Component {
 public:
  /// Half of the view's height in units, on a screen as slim as the game was drawn for or slimmer. A wider one sees as
  /// much in height; a slimmer one still sees the same width.
  float size() const { return size_; }
  void setSize(float size) { size_ = size; }

  glm::vec2 toScreen(const glm::vec3& world) const;
  /// From a point of the screen into the scene.
  Ray ray(const glm::vec2& pixel) const;
  /// Where that ray meets the floor at a height.
  glm::vec3 onFloor(const glm::vec2& pixel, float height = 0) const;
  float pixelsPerUnit() const;
  /// Half of what it sees, in units: to the right and up.
  glm::vec2 reach() const;

  /// The scene's active camera; none if there is none.
  static Camera* of(Scene& scene);

 private:
  DESCRIBED(Camera);
  void enabled() override;
  void disabled() override;
  float size_ = 8;
};

}  // namespace ladle
