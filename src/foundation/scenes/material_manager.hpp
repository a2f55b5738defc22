#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/forward.hpp"
#include "kernel/colour.hpp"

namespace ladle::zeph::inline utility {

/// What one object shows differently from its mesh, by the names of the shader's properties: "Colour", "Flash" and
/// "Tint", which is the mesh's first. Keep one for each object and use it again.
using MaterialPropertyBlock = std::vector<std::pair<std::string, Colour>>;

namespace Zeph_MaterialManager {

/// The renderer's other colours stay as they are.
void SetColor(MaterialPropertyBlock& block, MeshView& renderer, std::string_view property, const Colour& colour);
/// White where the renderer has no such colour of its own.
Colour GetColor(MaterialPropertyBlock& block, const MeshView& renderer, std::string_view property);
/// The renderer keeps what it was given.
void ClearPropertyBlock(MaterialPropertyBlock& block);
/// Tells the engine's log what the names above stand for.
void GetShaderInfo();

}  // namespace Zeph_MaterialManager

}  // namespace ladle::zeph::inline utility
