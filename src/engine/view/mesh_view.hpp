#pragma once
#include <memory>
#include <string>
#include <vector>

#include <glm/vec4.hpp>

#include "engine/gpu/world_frame.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "kernel/colour.hpp"
#include "kernel/describe.hpp"

namespace ladle {

struct Mesh;
class Meshes;
class ParticleView;

/// Shows a mesh where its object stands. Nothing is built or worked out until somebody draws.
class MeshView final : public Component {
 public:
  const std::string& mesh() const { return mesh_; }
  void setMesh(std::string address);

  /// The object's own colours for the mesh's tints, the first one first. Without them the mesh's own are shown.
  const std::vector<Colour>& tints() const { return tints_; }
  void setTints(std::vector<Colour> tints) { tints_ = std::move(tints); }
  /// Multiplies everything; alpha fades it.
  const Colour& colour() const { return colour_; }
  void setColour(const Colour& colour) { colour_ = colour; }
  /// Laid over the whole as flatly as its alpha says.
  const Colour& flash() const { return flash_; }
  void setFlash(const Colour& flash) { flash_ = flash; }
  /// For the mesh's own surface.
  const glm::vec4& values() const { return values_; }
  void setValues(const glm::vec4& values) { values_ = values; }
  /// What these four numbers are called, for a Material.
  const std::vector<std::string>& valueNames() const { return valueNames_; }

  /// For drawing.
  void addTo(std::vector<MeshInstance>& instances, Meshes& meshes);

 private:
  DESCRIBED(MeshView);
  void enabled() override;
  void disabled() override;

  std::string mesh_;
  std::vector<Colour> tints_;
  Colour colour_, flash_{1, 1, 1, 0};
  glm::vec4 values_{0};
  std::vector<std::string> valueNames_;
  std::shared_ptr<const Mesh> built_;
};

/// A picture that stands in the world and always faces the viewer: an icon, or a plain disc without one.
class SpriteView final : public Component {
 public:
  const std::string& icon() const { return icon_; }
  void setIcon(std::string name) { icon_ = std::move(name); }
  glm::vec2 size() const { return size_; }
  void setSize(glm::vec2 size) { size_ = size; }
  const Colour& colour() const { return colour_; }
  void setColour(const Colour& colour) { colour_ = colour; }

 private:
  DESCRIBED(SpriteView);
  void enabled() override;
  void disabled() override;

  std::string icon_;
  glm::vec2 size_{1, 1};
  Colour colour_;
};

/// Shines on the ground around its object, as wide along x and z as its size says, when it is dark.
class LampView final : public Component {
 public:
  glm::vec2 size() const { return size_; }

 private:
  DESCRIBED(LampView);
  void enabled() override;
  void disabled() override;

  glm::vec2 size_{1, 1};
};

/// What there is to see in a scene, and in what light: a part of it.
struct Views {
  explicit Views(Scene&) {}
  WorldLight light;  // its lamps are taken from those below
  std::vector<LampView*> lamps;
  std::vector<MeshView*> meshes;
  std::vector<SpriteView*> sprites;
  std::vector<ParticleView*> particles;
};

}  // namespace ladle
