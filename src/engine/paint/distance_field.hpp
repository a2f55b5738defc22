#pragma once
#include <cstdint>
#include <vector>

#include <glm/vec2.hpp>

namespace ladle {

/// How far each pixel is from the edge of a shape: 128 on it, more inside, less outside, and 0 or 255 from `reach`
/// pixels on. Enlarged or shrunk, such a picture still gives a sharp edge, and outlines of any width up to the reach.
struct DistanceField {
  glm::ivec2 size{0, 0};  ///< `reach` pixels more on every side than the shape
  std::vector<std::uint8_t> bytes;
};

/// The shape is where `cover`, one byte every `step`, is 128 and more. It may be drawn `shrink` times larger than the
/// result, for finer edges.
DistanceField distanceField(const std::uint8_t* cover, int step, glm::ivec2 size, int shrink, int reach);

}  // namespace ladle
