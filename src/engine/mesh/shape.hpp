#pragma once
#include <array>
#include <vector>

#include <glm/vec3.hpp>

namespace ladle {

struct MeshPart;

/// The bare surface of one part in its own space, before it is placed and coloured.
struct Shape {
  struct Point {
    glm::vec3 position, normal;
    float blend = 0;  // from the part's colour (0) to its end colour (1)
  };
  std::vector<Point> points;
  std::vector<std::array<int, 3>> triangles;  // they may go round either way; the normals tell what is outside
};

/// Throws std::invalid_argument saying what the part lacks. Not for parts that are meshes.
Shape makeShape(const MeshPart& part);

/// The part with no more sides, rings and bevels than it takes to stay so near to its shape.
MeshPart coarsened(MeshPart part, float tolerance);

}  // namespace ladle
