#pragma once
#include <cstdint>
#include <filesystem>
#include <span>
#include <vector>

#include <glm/vec2.hpp>

#include "kernel/colour.hpp"

namespace ladle {

/// Pixels in main memory: four bytes each (red, green, blue, alpha), row by row from the bottom left corner up, like
/// every position on the screen and in a texture.
struct Picture {
  glm::ivec2 size{0, 0};
  std::vector<std::uint8_t> bytes;

  Picture() = default;
  explicit Picture(glm::ivec2 size) : size(size), bytes(std::size_t(size.x) * size.y * 4) {}

  std::uint8_t* pixel(int x, int y) { return &bytes[(std::size_t(y) * size.x + x) * 4]; }
  const std::uint8_t* pixel(int x, int y) const { return &bytes[(std::size_t(y) * size.x + x) * 4]; }
  Colour at(int x, int y) const;
  /// Multiplies the colours with their alpha, as blending wants them.
  void premultiply();
};

/// All throw std::runtime_error that names what was wrong. A failed write leaves no half picture behind.
void writePng(const std::filesystem::path& file, const Picture& picture);
Picture readPng(std::span<const std::byte> file);
Picture readPngFile(const std::filesystem::path& file);

}  // namespace ladle
