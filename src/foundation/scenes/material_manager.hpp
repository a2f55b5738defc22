#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/scene/component.hpp"
#include "kernel/colour.hpp"

namespace ladle::zeph::inline utility {

/// The colours that have passed between a renderer and its user, by name. Keep one for each object and use it again.
using MaterialPropertyBlock = std::map<std::string, Colour, std::less<>>;

/// For meshes, sprites, pictures and texts; engine/view/material.hpp has the names of their values.
namespace Zeph_MaterialManager {

/// The renderer's other colours stay as they are.
void SetColor(MaterialPropertyBlock& block, Component& renderer, std::string_view property, const Colour& colour);
/// White where the renderer has no such colour of its own.
Colour GetColor(MaterialPropertyBlock& block, Component& renderer, std::string_view property);
/// The renderer keeps what it was given.
void ClearPropertyBlock(MaterialPropertyBlock& block);
/// Tells the engine's log what the names of a mesh's values stand for.
void GetShaderInfo();

}  // namespace Zeph_MaterialManager

}  // namespace ladle::zeph::inline utility
