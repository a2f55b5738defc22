#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include <glm/ext/quaternion_float.hpp>
#include <glm/mat4x3.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "kernel/colour.hpp"

/// What the world looks like at one moment, as plain values. The scene fills a frame anew each time and the renderer
/// draws it; neither knows the other. Keep one frame and clear() it, so that its memory is used again.
namespace ladle {

struct Mesh;
class Texture;

/// Looks along its forward axis, without perspective.
struct WorldCamera {
  glm::vec3 position{0};
  glm::quat rotation{1, 0, 0, 0};
  glm::vec2 reach{4.5f, 8};  // half of what it sees, in units: to the right and up
};

/// Lights a rectangle of the ground, with all that stands on it, and a little beyond.
struct WorldLamp {
  glm::vec2 centre{0}, size{1};  // along x and z
};

/// A surface's colour is multiplied by `ambient`, and by `sun` where the sun shines, the more it faces it. Then by the
/// colour of the day, or by that of lamps where they shine.
struct WorldLight {
  static constexpr std::size_t mostLamps = 16;

  glm::vec3 towardsSun{0.26f, 1, 0.62f};
  Colour ambient{0.65f, 0.61f, 0.69f};
  Colour sun{0.48f, 0.46f, 0.36f};
  Colour day{}, lamplight{};
  std::vector<WorldLamp> lamps{};  // the first ones, if there are too many
};

/// A mesh standing in the world. Whoever shows it keeps one of these and only moves its matrix.
struct MeshInstance {
  const Mesh* mesh = nullptr;
  glm::mat4x3 matrix{1};
  std::array<std::uint32_t, 4> tints{};  // Colour::packed(); start from mesh->tints
  Colour colour;                         // multiplies everything; alpha fades the whole
  Colour flash{1, 1, 1, 0};              // laid over it as flatly as its alpha says
  glm::vec4 values{0};                   // for the mesh's own surface

  MeshInstance() = default;
  explicit MeshInstance(const Mesh& mesh);
};

/// A flat picture in the world, seen from both sides and not lit.
struct SpriteInstance {
  const Texture* texture = nullptr;  // none: a plain disc
  glm::vec2 low{0}, high{1};         // the corners of its part of the texture
  glm::vec3 centre{0};
  glm::vec3 right{1, 0, 0}, up{0, 1, 0};  // from edge to edge
  Colour colour;                          // multiplies the picture

  /// Turns it to the camera, `roll` degrees clockwise.
  void face(const WorldCamera& camera, const glm::vec2& size, float roll = 0);
};

struct WorldFrame {
  WorldCamera camera;
  WorldLight light;
  Colour background{0.65f, 0.83f, 0.41f};
  std::vector<MeshInstance> meshes;
  std::vector<SpriteInstance> sprites;

  void clear() {
    meshes.clear();
    sprites.clear();
  }
};

}  // namespace ladle
