/*
 * Writes and reads a renderer's colours through Material, keeping a copy of each in the caller's
 * block, and can list a fixed table of property names in the log.
 */
#include "foundation/scenes/material_manager.hpp"

#include "engine/view/material.hpp"
#include "kernel/console.hpp"

namespace ladle::zeph::inline utility {
namespace {

struct Property {
  std::string_view name, description;
};
constexpr Property properties[] = {
    {"_BaseColor", "multiplies everything; its alpha fades the object"},
    {"_Flash", "is laid over it as flatly as its alpha says"},
    {"_Tint", "stands for the mesh's first tint"},
    {"_Fade", "0 is solid, 1 has faded away"},
};

}  // namespace

void Zeph_MaterialManager::SetColor(MaterialPropertyBlock& block, Component& renderer, std::string_view property,
                                    const Colour& colour) {
  // The block gets the colour first, under a name added if missing, and the renderer is then given
  // the stored one.
  Material(renderer).setColour(property, block[std::string(property)] = colour);
}

Colour Zeph_MaterialManager::GetColor(MaterialPropertyBlock& block, Component& renderer, std::string_view property) {
  // The renderer's answer replaces what the block held, so an older entry is never returned.
  return block[std::string(property)] = Material(renderer).colour(property);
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
