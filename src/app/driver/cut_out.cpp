/*
 * Cuts the subject of a picture out of its plain ground and scales it into a square with
 * transparency. A first pass finds the box around the pixels that belong to the subject; a second
 * samples a square centred on that box, averages the colours it hits and makes their share the
 * alpha.
 */
#include "app/driver/cut_out.hpp"

#include <algorithm>
#include <stdexcept>

#include <glm/common.hpp>
#include <glm/vec4.hpp>

namespace ladle {

Picture cutOut(const Picture& picture, int side) {
  auto isGround = [&](int x, int y) {
    if (x < 0 || y < 0 || x >= picture.size.x || y >= picture.size.y) return true;
    // Compares three channels exactly, without alpha.
    return std::equal(picture.pixel(0, 0), picture.pixel(0, 0) + 3, picture.pixel(x, y));
  };
  // The outermost pixels are mixed with the ground, and go with it.
  auto isInside = [&](int x, int y) {
    return !(isGround(x, y) || isGround(x - 1, y) || isGround(x + 1, y) || isGround(x, y - 1) || isGround(x, y + 1));
  };
  // Starts inside out, so the first pixel found sets both corners, and high stays at -1 if there
  // is none.
  glm::ivec2 low = picture.size, high{-1};
  for (int y = 0; y < picture.size.y; ++y)
    for (int x = 0; x < picture.size.x; ++x) {
      if (!isInside(x, y)) continue;
      low = glm::min(low, {x, y});
      high = glm::max(high, {x, y});
    }
  if (high.x < 0) throw std::runtime_error("there is nothing to be seen");

  constexpr int samples = 4;  // each way
  // The 4 leaves a margin. A box 97 pixels wide with side 100 gives (96 + 4) / 400, a step of 0.25
  // pixels.
  float step = float(std::max(high.x - low.x, high.y - low.y) + 4) / float(side * samples);
  glm::vec2 corner = glm::vec2(low + high + 1) / 2.f - step * float(side * samples) / 2;
  Picture cut({side, side});
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x) {
      // The fourth component counts the samples that hit.
      glm::ivec4 sum{0};
      for (int i = 0; i < samples * samples; ++i) {
        glm::ivec2 at = glm::floor(corner + step * glm::vec2(x * samples + i % samples, y * samples + i / samples));
        if (!isInside(at.x, at.y)) continue;
        const std::uint8_t* from = picture.pixel(at.x, at.y);
        sum += glm::ivec4(from[0], from[1], from[2], 1);
      }
      if (sum.a == 0) continue;
      for (int channel = 0; channel < 3; ++channel) cut.pixel(x, y)[channel] = std::uint8_t(sum[channel] / sum.a);
      cut.pixel(x, y)[3] = std::uint8_t(255 * sum.a / (samples * samples));
    }
  return cut;
}

}  // namespace ladle
