#include "engine/space/bezier.hpp"

#include <algorithm>

#include <glm/geometric.hpp>

namespace ladle {

glm::vec2 BezierSpline::at(float parameter) const {
  if (points.size() < 2) return points.empty() ? glm::vec2(0) : points[0].position;
  float along = std::clamp(parameter, 0.f, 1.f) * float(points.size() - 1);
  std::size_t piece = std::min(std::size_t(along), points.size() - 2);
  const Point &from = points[piece], &to = points[piece + 1];
  float t = along - float(piece), u = 1 - t;
  return u * u * u * from.position + 3 * u * u * t * (from.position + from.after) +
         3 * u * t * t * (to.position + to.before) + t * t * t * to.position;
}

void BezierSpline::moveEnds(glm::vec2 first, glm::vec2 last) {
  if (points.size() < 2) points.resize(2);
  points.front().position = first;
  points.back().position = last;
}

EvenSpacing::EvenSpacing(const BezierSpline& spline, int resolution, int accuracy) {
  int chords = (int(spline.points.size()) - 1) * resolution * accuracy;
  glm::vec2 last = spline.at(0);
  float length = 0;
  for (int chord = 1; chord <= chords; ++chord) {
    glm::vec2 next = spline.at(float(chord) / float(chords));
    length += glm::distance(last, next);
    last = next;
    if (chord % accuracy == 0) lengths_.push_back(length);
  }
}

float EvenSpacing::parameterAt(float share) const {
  share = std::clamp(share, 0.f, 1.f);
  float length = share * lengths_.back();
  auto next = std::ranges::upper_bound(lengths_, length);
  if (next == lengths_.end()) return share;  // its end, or it has no length
  float within = (length - next[-1]) / (*next - next[-1]);
  return (float(next - lengths_.begin() - 1) + within) / float(lengths_.size() - 1);
}

}  // namespace ladle
