#pragma once
#include <glm/vec3.hpp>

namespace ladle {

/// An upright box in the world, between its lowest and its highest corner.
struct Bounds {
  glm::vec3 low{0}, high{0};

  static Bounds around(const glm::vec3& centre, const glm::vec3& halfSize) {
    return {centre - halfSize, centre + halfSize};
  }

  glm::vec3 centre() const { return (low + high) * 0.5f; }
  glm::vec3 size() const { return high - low; }
  /// Whether they share space; boxes that only touch do not.
  bool overlaps(const Bounds& other) const {
    return low.x < other.high.x && other.low.x < high.x && low.z < other.high.z && other.low.z < high.z &&
           low.y < other.high.y && other.low.y < high.y;
  }
};

}  // namespace ladle
