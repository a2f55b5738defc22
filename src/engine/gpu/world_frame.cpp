#include "engine/gpu/world_frame.hpp"

#include <cmath>

#include <glm/gtc/quaternion.hpp>
#include <glm/trigonometric.hpp>

#include "engine/mesh/mesh.hpp"

namespace ladle {

MeshInstance::MeshInstance(const Mesh& mesh) : mesh(&mesh), tints(mesh.tints) {}

void SpriteInstance::face(const WorldCamera& camera, const glm::vec2& size, float roll) {
  float turn = glm::radians(roll), along = std::cos(turn), across = std::sin(turn);
  right = camera.rotation * glm::vec3(along, -across, 0) * size.x;
  up = camera.rotation * glm::vec3(across, along, 0) * size.y;
}

}  // namespace ladle
