/*
 * Reads and writes a renderer's values by name, passing each on to the property of the view that
 * stands behind it. A name is tried from its most special meaning to its most general: a mesh's
 * flash, first tint or named numbers, then the colour of the whole, and last it goes to
 * reportUnknown(). A Material keeps nothing but a reference, so the renderer must outlive it.
 */
#include "engine/view/material.hpp"

#include <algorithm>
#include <optional>
#include <set>

#include "engine/scene/scene.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/view/mesh_view.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"

namespace ladle {
namespace {

/// What the console was told of in a scene.
struct UnknownValues {
  explicit UnknownValues(Scene&) {}
  std::set<std::string, std::less<>> names;
};

void reportUnknown(const Component& renderer, std::string_view name) {
  // The set is shared by the whole scene, so a name is told once even if several renderers lack
  // it.
  if (!renderer.scene().part<UnknownValues>().names.emplace(name).second) return;
  console::warn("the " + std::string(classOf(renderer).name) + " of \"" + renderer.object().path() +
                "\" has no material value \"" + std::string(name) + '"');
}

bool meansTheWhole(std::string_view name) {
  return name == "_BaseColor" || name == "_Color" || name == "_FaceColor" || name == "_Tint";
}

// Empty for a component of another kind, which is how the callers learn that there is no whole
// colour to set.
std::optional<Colour> wholeColour(const Component& renderer) {
  if (auto* mesh = dynamic_cast<const MeshView*>(&renderer)) return mesh->colour();
  if (auto* sprite = dynamic_cast<const SpriteView*>(&renderer)) return sprite->colour();
  if (auto* image = dynamic_cast<const ImageView*>(&renderer)) return image->tint();
  if (auto* label = dynamic_cast<const Label*>(&renderer)) return label->colour();
  return {};
}

void setWholeColour(Component& renderer, const Colour& colour) {
  if (auto* mesh = dynamic_cast<MeshView*>(&renderer)) return mesh->setColour(colour);
  if (auto* sprite = dynamic_cast<SpriteView*>(&renderer)) return sprite->setColour(colour);
  if (auto* image = dynamic_cast<ImageView*>(&renderer)) return image->setTint(colour);
  if (auto* label = dynamic_cast<Label*>(&renderer)) return label->setColour(colour);
}

/// Which of the numbers for a mesh's surface has this name.
std::optional<int> placeOf(const MeshView* mesh, std::string_view name) {
  if (!mesh) return {};
  // Names past the fourth have no number behind them and are not found.
  int named = std::min(int(mesh->valueNames().size()), mesh->values().length());
  for (int place = 0; place < named; ++place)
    if (mesh->valueNames()[std::size_t(place)] == name) return place;
  return {};
}

}  // namespace

Colour Material::colour(std::string_view name) const {
  auto* mesh = dynamic_cast<const MeshView*>(&renderer_);
  if (mesh && name == "_Flash") return mesh->flash();
  // Must come before meansTheWhole(), which knows "_Tint" too. Without tints of its own a mesh
  // reads as Colour(), whatever tint it shows.
  if (mesh && name == "_Tint") return mesh->tints().empty() ? Colour() : mesh->tints().front();
  if (auto whole = wholeColour(renderer_); whole && meansTheWhole(name)) return *whole;
  reportUnknown(renderer_, name);
  return {};
}

void Material::setColour(std::string_view name, const Colour& colour) {
  auto* mesh = dynamic_cast<MeshView*>(&renderer_);
  if (mesh && name == "_Flash") return mesh->setFlash(colour);
  if (mesh && name == "_Tint") {
    // Works on a copy, so the tints after the first are handed back unchanged.
    std::vector<Colour> tints = mesh->tints();
    (tints.empty() ? tints.emplace_back() : tints.front()) = colour;
    return mesh->setTints(std::move(tints));
  }
  if (meansTheWhole(name) && wholeColour(renderer_)) return setWholeColour(renderer_, colour);
  reportUnknown(renderer_, name);
}

float Material::number(std::string_view name) const {
  auto* mesh = dynamic_cast<const MeshView*>(&renderer_);
  // A mesh that names one of its numbers "_Fade" gets that number here and not its alpha.
  if (auto place = placeOf(mesh, name)) return mesh->values()[*place];
  if (auto whole = wholeColour(renderer_); whole && name == "_Fade") return 1 - whole->a;
  reportUnknown(renderer_, name);
  return 0;
}

void Material::setNumber(std::string_view name, float number) {
  auto* mesh = dynamic_cast<MeshView*>(&renderer_);
  if (auto place = placeOf(mesh, name)) {
    glm::vec4 values = mesh->values();
    values[*place] = number;
    return mesh->setValues(values);
  }
  if (auto whole = wholeColour(renderer_); whole && name == "_Fade") {
    // Only the alpha changes: a number of 0.75 leaves 0.25, and 1 gives 0, at which
    // MeshView::addTo() adds no instance.
    whole->a = 1 - number;
    return setWholeColour(renderer_, *whole);
  }
  reportUnknown(renderer_, name);
}

}  // namespace ladle
