#pragma once
#include <vector>

#include <glm/vec2.hpp>

namespace ladle {

/// A smooth way through points on a plane, of cubic pieces. The parameter runs from 0 to 1, and each piece has the same
/// share of it, however long it is. Without points it stays at the origin.
struct BezierSpline {
  /// Its handles count from the point, so they move with it.
  struct Point {
    glm::vec2 position{0, 0}, before{0, 0}, after{0, 0};
  };
  std::vector<Point> points;

  /// Beyond its ends it stays there.
  glm::vec2 at(float parameter) const;
  void moveEnds(glm::vec2 first, glm::vec2 last);
};

/// For going along a spline at an even pace. It knows the spline as it was when the table was made.
class EvenSpacing {
 public:
  /// `resolution` entries for each piece, each measured in `accuracy` chords.
  EvenSpacing(const BezierSpline& spline, int resolution, int accuracy);
  /// The parameter at which this share of the length lies behind.
  float parameterAt(float share) const;

 private:
  std::vector<float> lengths_{0};  // from the beginning, at equal steps of the parameter
};

}  // namespace ladle
