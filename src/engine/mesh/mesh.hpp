#pragma once
#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include <glm/vec3.hpp>

namespace ladle {

struct MeshRecipe;

/// Triangles ready to be drawn. They don't change once built, and everything that looks the same shares one mesh.
struct Mesh {
  /// How far `fromAfar` may stray from the true shape, in units.
  static constexpr float toleranceFromAfar = 0.03f;

  struct Vertex {
    glm::vec3 position;
    std::array<std::int8_t, 4> normal;  // -127 to 127; the last is unused
    glm::vec3 colour;
    std::uint8_t tint;      // 1 to 4: multiplied by that colour of the object; 0: by none
    std::uint8_t isShaded;  // not what lies flat on something: it would go dark near the floor
    std::uint16_t unused = 0;
  };

  std::vector<Vertex> vertices;
  /// Three for each triangle; seen from outside they go round anticlockwise.
  std::vector<std::uint16_t> indices;
  /// The corners of the box that it fills.
  glm::vec3 low{0}, high{0};
  /// What the tints are where an object says nothing else, as Colour::packed().
  std::array<std::uint32_t, 4> tints{~0u, ~0u, ~0u, ~0u};
  /// See MeshRecipe.
  std::string surface;
  /// The same with fewer triangles, for when it is seen small. It may be absent.
  std::shared_ptr<const Mesh> fromAfar;
};

/// Answers the recipe at an address, for parts that are meshes themselves; nullptr when there is none.
using RecipeFinder = std::function<std::shared_ptr<const MeshRecipe>(const std::string& address)>;

/// Parts that can't be built are left out, and each adds a line to `problems`. With a `tolerance`, in units, what is
/// round gets as few sides as keep it that near to its true shape, and small edges are left sharp.
Mesh buildMesh(const MeshRecipe& recipe, const RecipeFinder& find, std::vector<std::string>& problems,
               float tolerance = 0);

}  // namespace ladle
