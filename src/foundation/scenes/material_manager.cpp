#include "foundation/scenes/material_manager.hpp"

#include <algorithm>

#include "engine/view/mesh_view.hpp"
#include "kernel/console.hpp"

namespace ladle::zeph::inline utility {
namespace {

struct Property {
  std::string_view name, description;
};
constexpr Property properties[] = {
    {"Colour", "multiplies everything; its alpha fades the object"},
    {"Flash", "is laid over it as flatly as its alpha says"},
    {"Tint", "stands for the mesh's first tint"},
};

Colour* Find(MaterialPropertyBlock& block, std::string_view property) {
  auto found = std::ranges::find(block, property, &MaterialPropertyBlock::value_type::first);
  return found == block.end() ? nullptr : &found->second;
}

void Read(const MeshView& renderer, MaterialPropertyBlock& block) {
  block = {{"Colour", renderer.colour()}, {"Flash", renderer.flash()}};
  if (!renderer.tints().empty()) block.emplace_back("Tint", renderer.tints().front());
}

void Write(MaterialPropertyBlock& block, MeshView& renderer) {
  renderer.setColour(*Find(block, "Colour"));
  renderer.setFlash(*Find(block, "Flash"));
  auto* tint = Find(block, "Tint");
  if (!tint) return;
  std::vector<Colour> tints = renderer.tints();
  if (tints.empty()) tints.emplace_back();
  tints.front() = *tint;
  renderer.setTints(std::move(tints));
}

}  // namespace

void Zeph_MaterialManager::SetColor(MaterialPropertyBlock& block, MeshView& renderer, std::string_view property,
                                    const Colour& colour) {
  Read(renderer, block);
  if (auto* known = Find(block, property))
    *known = colour;
  else
    block.emplace_back(property, colour);
  Write(block, renderer);
}

Colour Zeph_MaterialManager::GetColor(MaterialPropertyBlock& block, const MeshView& renderer,
                                      std::string_view property) {
  Read(renderer, block);
  auto* colour = Find(block, property);
  return colour ? *colour : Colour{};
}

void Zeph_MaterialManager::ClearPropertyBlock(MaterialPropertyBlock& block) {
  block.clear();
}

void Zeph_MaterialManager::GetShaderInfo() {
  int index = 0;
  for (const Property& one : properties) {
    console::info("World mesh property index: " + std::to_string(index++) + " name : " + std::string(one.name) +
                  " description : " + std::string(one.description));
  }
}

}  // namespace ladle::zeph::inline utility
