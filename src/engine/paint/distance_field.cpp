#include "engine/paint/distance_field.hpp"

#include <algorithm>
#include <cmath>

namespace ladle {

namespace {

constexpr float threshold = 127.5f;

/// Coverage between pixel centres; (0, 0) is the middle of the bottom left pixel.
struct Cover {
  const std::uint8_t* bytes;
  int step;
  glm::ivec2 size;

  float at(int x, int y) const {
    if (x < 0 || y < 0 || x >= size.x || y >= size.y) return 0;
    return bytes[(std::size_t(y) * std::size_t(size.x) + std::size_t(x)) * std::size_t(step)];
  }
  float at(glm::vec2 p) const {
    int x = int(std::floor(p.x)), y = int(std::floor(p.y));
    float fx = p.x - float(x), fy = p.y - float(y);
    return (at(x, y) * (1 - fx) + at(x + 1, y) * fx) * (1 - fy) +
           (at(x, y + 1) * (1 - fx) + at(x + 1, y + 1) * fx) * fy;
  }
};

/// Calls edge(from, to) for each piece of the line along which the coverage is one half.
template <class Edge>
void followEdge(const Cover& cover, Edge edge) {
  for (int y = -1; y < cover.size.y; ++y)
    for (int x = -1; x < cover.size.x; ++x) {
      const glm::vec2 corners[] = {{x, y}, {x + 1, y}, {x + 1, y + 1}, {x, y + 1}};
      const float values[] = {cover.at(x, y), cover.at(x + 1, y), cover.at(x + 1, y + 1), cover.at(x, y + 1)};
      glm::vec2 crossings[4];
      int count = 0;
      for (int i = 0; i < 4; ++i) {
        float from = values[i] - threshold, to = values[(i + 1) % 4] - threshold;
        if ((from > 0) != (to > 0))
          crossings[count++] = corners[i] + (corners[(i + 1) % 4] - corners[i]) * (from / (from - to));
      }
      for (int i = 0; i + 1 < count; i += 2) edge(crossings[i], crossings[i + 1]);
    }
}

}  // namespace

DistanceField distanceField(const std::uint8_t* bytes, int step, glm::ivec2 size, int shrink, int reach) {
  const Cover cover{bytes, step, size};
  DistanceField field;
  field.size = (size + shrink - 1) / shrink + 2 * reach;
  std::vector<float> squares(std::size_t(field.size.x) * std::size_t(field.size.y), float(reach * reach));
  const float scale = 1 / float(shrink);
  auto toField = [&](glm::vec2 p) { return (p + 0.5f) * scale - 0.5f + float(reach); };

  followEdge(cover, [&](glm::vec2 from, glm::vec2 to) {
    glm::vec2 a = toField(from), along = toField(to) - a;
    float length = along.x * along.x + along.y * along.y;
    glm::vec2 perLength = length > 0 ? along / length : glm::vec2(0);
    int left = std::max(0, int(a.x) - reach), right = std::min(field.size.x - 1, int(a.x) + reach + 1);
    int low = std::max(0, int(a.y) - reach), high = std::min(field.size.y - 1, int(a.y) + reach + 1);
    for (int y = low; y <= high; ++y) {
      float* row = &squares[std::size_t(y) * std::size_t(field.size.x)];
      float dy = float(y) - a.y;
      for (int x = left; x <= right; ++x) {
        float dx = float(x) - a.x;
        float t = std::min(std::max(dx * perLength.x + dy * perLength.y, 0.f), 1.f);
        float ex = dx - along.x * t, ey = dy - along.y * t;
        row[x] = std::min(row[x], ex * ex + ey * ey);
      }
    }
  });

  field.bytes.resize(squares.size());
  for (int y = 0; y < field.size.y; ++y)
    for (int x = 0; x < field.size.x; ++x) {
      std::size_t i = std::size_t(y) * std::size_t(field.size.x) + std::size_t(x);
      glm::vec2 place = (glm::vec2(x - reach, y - reach) + 0.5f) * float(shrink) - 0.5f;
      float distance = std::sqrt(squares[i]) / float(reach) * (cover.at(place) > threshold ? 1.f : -1.f);
      field.bytes[i] = std::uint8_t(std::lround((distance + 1) * 127.5f));
    }
  return field;
}

}  // namespace ladle
