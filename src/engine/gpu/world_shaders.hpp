#pragma once
#include <string>
#include <string_view>

/// The texts of the world's shaders.
namespace ladle::shaders {

/// Meshes, both as the camera and as the sun sees them.
extern const std::string_view mesh;
/// `surface` are a recipe's own statements, or none.
std::string meshPixels(std::string_view surface, bool hasSoftShadows);
extern const std::string_view shadowPixels;

extern const std::string_view sprite, spritePixels;

}  // namespace ladle::shaders
