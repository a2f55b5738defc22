/*
 * Turns one part of a recipe into bare points and triangles. `makeShape` checks the numbers,
 * `makeSurface` picks the builder for the kind of shape, and `blendUpwards` then spreads the end
 * colour by height. The builders add points to a fresh `Shape` and join them by index, so the
 * order in which points are added is part of how each one works. `coarsened` changes the part and
 * not its surface: it lowers sides, rings and bevels as far as a tolerance allows, and its result
 * is built like any other part.
 */
#include "engine/mesh/shape.hpp"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/mesh/mesh_recipe.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

using glm::vec2;
using glm::vec3;

constexpr float pi = 3.14159265f;

int add(Shape& shape, const vec3& position, const vec3& normal) {
  shape.points.push_back({position, normal});
  return int(shape.points.size()) - 1;
}

// The corners must follow each other round the quad, for it is split along the line from `a` to
// `c`.
void quad(Shape& shape, int a, int b, int c, int d) {
  shape.triangles.push_back({a, b, c});
  shape.triangles.push_back({a, c, d});
}

/// Joins the last (rows + 1) * (columns + 1) points, added row by row.
void joinGrid(Shape& shape, int rows, int columns) {
  // Counts back from the last point, so nothing may be added between the grid and this call. In
  // return a shape can hold several grids, as the six of a round box. With 2 rows and 8 columns
  // these are the last 27 points, joined to 16 quads.
  int first = int(shape.points.size()) - (rows + 1) * (columns + 1);
  for (int row = 0; row < rows; ++row)
    for (int column = 0; column < columns; ++column) {
      int a = first + row * (columns + 1) + column, above = a + columns + 1;
      quad(shape, a, a + 1, above + 1, above);
    }
}

/// Each corner has three points, one for each face, with that face's normal: so a single chamfer looks round.
Shape makeBox(const vec3& size, float bevel) {
  Shape shape;
  vec3 half = size / 2.f, inner = half - bevel;
  // Follows the order in which the loops below add points: x, y, z, then axis, each with -1 first.
  // The point for the z face at (1, -1, 1) is (4 + 0 + 1) * 3 + 2 = 17. Change the loops and this
  // must change too.
  auto corner = [](int x, int y, int z, int axis) { return ((x > 0) * 4 + (y > 0) * 2 + (z > 0)) * 3 + axis; };
  for (int x : {-1, 1})
    for (int y : {-1, 1})
      for (int z : {-1, 1})
        for (int axis : {0, 1, 2}) {
          vec3 side(x, y, z), at = side * inner, normal(0);
          // Only along its own axis does a face reach the full half size. With a size of 2 and a
          // bevel of 0.25, the x face's point stands at (1, 0.75, 0.75), before the box is lifted
          // to stand on y = 0.
          at[axis] = side[axis] * half[axis];
          normal[axis] = side[axis];
          add(shape, at + vec3(0, half.y, 0), normal);
        }
  for (int s : {-1, 1}) {
    quad(shape, corner(s, -1, -1, 0), corner(s, 1, -1, 0), corner(s, 1, 1, 0), corner(s, -1, 1, 0));
    quad(shape, corner(-1, s, -1, 1), corner(1, s, -1, 1), corner(1, s, 1, 1), corner(-1, s, 1, 1));
    quad(shape, corner(-1, -1, s, 2), corner(1, -1, s, 2), corner(1, 1, s, 2), corner(-1, 1, s, 2));
  }
  // Without a bevel the three points of a corner share one place, and the strips below would have
  // no area.
  if (bevel <= 0) return shape;
  // Four strips along each axis close the edges between two faces, and eight triangles close the
  // corners between three.
  for (int s : {-1, 1})
    for (int t : {-1, 1}) {
      quad(shape, corner(s, t, -1, 0), corner(s, t, 1, 0), corner(s, t, 1, 1), corner(s, t, -1, 1));
      quad(shape, corner(s, -1, t, 0), corner(s, 1, t, 0), corner(s, 1, t, 2), corner(s, -1, t, 2));
      quad(shape, corner(-1, s, t, 1), corner(1, s, t, 1), corner(1, s, t, 2), corner(-1, s, t, 2));
      for (int u : {-1, 1}) shape.triangles.push_back({corner(s, t, u, 0), corner(s, t, u, 1), corner(s, t, u, 2)});
    }
  return shape;
}

/// Six grids, one for each face, that bend over the edges by half their angle and meet there.
Shape makeRoundBox(const vec3& size, float bevel, int steps) {
  Shape shape;
  // The tangent spaces the steps by equal angles. With 2 steps the bends are -1, -0.41, 0 for one
  // end and 0, 0.41, 1 for the other; between the two zeros lies the even part of the face.
  std::vector<vec2> bends;  // which end of the face, and how far over its edge
  for (int side : {-1, 1})
    for (int i = 0; i <= steps; ++i)
      bends.push_back({side, std::tan(pi / 4 * (side < 0 ? i - steps : i) / float(steps))});
  vec3 inner = size / 2.f - bevel;
  for (int axis : {0, 1, 2})
    for (int side : {-1, 1}) {
      int u = (axis + 1) % 3, v = (axis + 2) % 3;
      for (vec2 a : bends)
        for (vec2 b : bends) {
          vec3 normal, core;
          normal[axis] = float(side), normal[u] = a.y, normal[v] = b.y;
          core[axis] = float(side), core[u] = a.x, core[v] = b.x;
          // A bend of 1 makes the normal (1, 1, 0) before it is normalised, just as the
          // neighbouring face has it, so both grids end in the same points.
          normal = glm::normalize(normal);
          // A corner of the inner box, and from there the bevel's radius along the normal.
          add(shape, core * inner + normal * bevel + vec3(0, size.y / 2, 0), normal);
        }
      joinGrid(shape, int(bends.size()) - 1, int(bends.size()) - 1);
    }
  return shape;
}

// Rings run from bottom to top. The first and last point of a ring share one place, as `joinGrid`
// needs a closing column.
Shape makeBall(const MeshPart& part, int rings) {
  Shape shape;
  vec3 radii = part.size / 2.f;
  for (int ring = 0; ring <= rings; ++ring) {
    float rise = pi * (part.from + (part.to - part.from) * float(ring) / float(rings));
    for (int side = 0; side <= part.sides; ++side) {
      float round = 2 * pi * float(side) / float(part.sides);
      vec3 direction(std::sin(round) * std::sin(rise), -std::cos(rise), std::cos(round) * std::sin(rise));
      // Normals are divided by the radii where positions are multiplied, or those of a flattened
      // ball would lean wrongly. With radii (2, 1, 2), the direction (0.71, 0.71, 0) gives the
      // normal (0.35, 0.71, 0), which leans upwards. It is not of unit length.
      add(shape, direction * radii, direction / radii);
    }
  }
  joinGrid(shape, rings, part.sides);
  return shape;
}

/// The normal of a profile's point is that of the longer line beside it, mostly: so small edges look rounded off.
vec2 profileNormal(const std::vector<vec2>& profile, std::size_t i) {
  // On the axis no side is favoured, so the first point looks straight down and a later one
  // straight up. This expects profiles that begin at the bottom.
  if (profile[i].x < 1e-5f) return {0, i ? 1 : -1};
  vec2 sum(0);
  // For the first point `i - 1` wraps round to a huge number, which the check below skips together
  // with the line after the last point.
  for (std::size_t line : {i - 1, i}) {
    if (line >= profile.size() - 1) continue;
    vec2 along = profile[line + 1] - profile[line];
    // The perpendicular is already as long as the line, so the line counts by the square of its
    // length: one of 0.1 weighs 0.01 beside one of 1. A line that goes up gets a normal away from
    // the axis.
    sum += vec2(along.y, -along.x) * glm::length(along);
  }
  return glm::length(sum) > 0 ? glm::normalize(sum) : vec2(1, 0);
}

Shape makeLathe(const MeshPart& part) {
  if (part.profile.size() < 2) throw std::invalid_argument("a Lathe needs a profile of two points or more");
  Shape shape;
  for (std::size_t i = 0; i < part.profile.size(); ++i) {
    vec2 at = part.profile[i], normal = profileNormal(part.profile, i);
    for (int side = 0; side <= part.sides; ++side) {
      // Centres the arc on the front, +z. An arc of 180 runs from -90 to 90 degrees; a full one
      // has its seam at the back.
      float round = glm::radians(part.arc) * (float(side) / float(part.sides) - 0.5f);
      vec3 out(std::sin(round), 0, std::cos(round)), up(0, 1, 0);
      add(shape, (out * at.x + up * at.y) * part.size, (out * normal.x + up * normal.y) / part.size);
    }
  }
  joinGrid(shape, int(part.profile.size()) - 1, part.sides);
  return shape;
}

Shape makeTube(const MeshPart& part) {
  if (part.path.size() < 2) throw std::invalid_argument("a Tube needs a path of two points or more");
  Shape shape;
  for (std::size_t i = 0; i < part.path.size(); ++i) {
    // The direction at a point is that from its neighbour before to its neighbour after. An end
    // has only one and stands in for the other itself.
    vec3 before = part.path[i ? i - 1 : 0], after = part.path[std::min(i + 1, part.path.size() - 1)];
    // Also caught is a path that goes back to where it came from, as A, B, A: there is no
    // direction at B, and normalising zero gives no number.
    if (before == after) throw std::invalid_argument("a Tube's path stands still");
    vec3 along = glm::normalize(after - before);
    // The cross product of parallel vectors is zero, so a path that runs mostly along x is crossed
    // with z instead.
    vec3 across = glm::normalize(glm::cross(along, std::abs(along.x) > 0.8f ? vec3(0, 0, 1) : vec3(1, 0, 0)));
    vec3 third = glm::cross(along, across);
    for (int side = 0; side <= part.sides; ++side) {
      float round = 2 * pi * float(side) / float(part.sides);
      vec3 out = across * std::cos(round) + third * std::sin(round);
      add(shape, (vec3(part.path[i]) + out * part.path[i].w) * part.size, out / part.size);
    }
  }
  joinGrid(shape, int(part.path.size()) - 1, part.sides);
  return shape;
}

Shape makeSlab(const MeshPart& part) {
  const auto& outline = part.profile;
  std::size_t count = outline.size();
  if (count < 3) throw std::invalid_argument("a Slab needs an outline of three points or more");
  vec2 centre(0);
  float area = 0;
  for (std::size_t i = 0; i < count; ++i) {
    vec2 a = outline[i], b = outline[(i + 1) % count];
    centre += a / float(count);
    // Twice the signed area, of which only the sign is used: it tells which way round the outline
    // goes, and so which side of a line is outside. The unit square gives 2 when listed
    // anticlockwise and -2 otherwise.
    area += a.x * b.y - a.y * b.x;
  }
  vec2 scale(part.size);
  auto outwards = [&](std::size_t line) {
    vec2 along = outline[(line + 1) % count] - outline[line % count];
    return glm::normalize(vec2(along.y, -along.x) * (area < 0 ? -1.f : 1.f));
  };

  Shape shape;
  // Each face adds its middle and then the outline, `count` + 1 points. The rim's strips below
  // rely on this layout. The triangles fan out from the middle, so every outline point must be
  // visible from there.
  for (float side : {-1.f, 1.f}) {  // the two faces, a little smaller than the outline
    int middle = add(shape, vec3(centre * scale, side * part.size.z / 2), {0, 0, side});
    for (std::size_t i = 0; i < count; ++i) {
      vec2 at = outline[i] * scale, inwards = centre * scale - at;
      add(shape, vec3(at + inwards * (part.bevel / glm::length(inwards)), side * part.size.z / 2), {0, 0, side});
    }
    for (int i = 0; i < int(count); ++i)
      shape.triangles.push_back({middle, middle + 1 + i, middle + 1 + (i + 1) % int(count)});
  }
  for (std::size_t i = 0; i < count; ++i) {  // the rim; where it turns sharply it gets an edge
    int first = int(shape.points.size());
    // Each line of the outline has four points of its own: at its start the back and front one,
    // then the same at its end.
    for (std::size_t end : {i, i + 1}) {
      vec2 normal = outwards(i), other = outwards(end == i ? i + count - 1 : i + 1);
      // Neighbouring lines that turn by less than about 45 degrees take the same averaged normal
      // at their common point, and look smooth. An octagon's lines, at 0.707, are just smoothed; a
      // square's, at 0, keep their edges.
      if (glm::dot(normal, other) > 0.7f) normal = glm::normalize(normal + other);
      for (float side : {-1.f, 1.f})
        add(shape, vec3(outline[end % count] * scale, side * (part.size.z / 2 - part.bevel)), vec3(normal, 0));
    }
    quad(shape, first, first + 1, first + 3, first + 2);
    if (part.bevel <= 0) continue;
    // Outline points of the back face, whose middle is point 0; adding `front` gives those of the
    // front face. With 4 points `front` is 5, so the first line's strips begin at 1 and 6.
    int a = 1 + int(i), b = 1 + int((i + 1) % count), front = int(count) + 1;
    quad(shape, first, first + 2, b, a);
    quad(shape, first + 1, first + 3, front + b, front + a);
  }
  return shape;
}

Shape makeFlat(const MeshPart& part) {
  Shape shape;
  vec3 half = part.size / 2.f, up(0, 1, 0);
  // The rectangle fills the whole size. It does not read `arc`, and its points keep a blend of 0.
  if (part.sides == 4) {
    for (vec2 corner : {vec2(-1, -1), vec2(-1, 1), vec2(1, 1), vec2(1, -1)})
      add(shape, vec3(corner.x, 0, corner.y) * half, up);
    quad(shape, 0, 1, 2, 3);
    return shape;
  }
  add(shape, vec3(0), up);
  for (int side = 0; side <= part.sides; ++side) {
    float round = glm::radians(part.arc) * (float(side) / float(part.sides) - 0.5f);
    int rim = add(shape, vec3(std::sin(round), 0, std::cos(round)) * half, up);
    shape.points[std::size_t(rim)].blend = 1;
    // The first rim point has no neighbour yet to make a triangle with.
    if (side) shape.triangles.push_back({0, rim - 1, rim});
  }
  return shape;
}

int ringsOf(const MeshPart& part) {
  return part.rings ? part.rings : std::max(2, part.sides / 2);
}

Shape makeSurface(const MeshPart& part) {
  using enum MeshPart::Shape;
  int rings = ringsOf(part);
  // Keeps the inner box from turning inside out: a box 0.2 high gets a bevel of 0.1 at most.
  float bevel = std::min({part.bevel, part.size.x / 2, part.size.y / 2, part.size.z / 2});
  switch (part.shape) {
    case Box:
      // Asks for the part's own `rings`, not the count from `ringsOf`, which is never 0: a box
      // without rings has a single chamfer.
      return part.rings && bevel > 0 ? makeRoundBox(part.size, bevel, rings) : makeBox(part.size, bevel);
    case Ball:
      return makeBall(part, rings);
    case Lathe:
      return makeLathe(part);
    case Tube:
      return makeTube(part);
    case Slab:
      return makeSlab(part);
    case Flat:
      return makeFlat(part);
    case Mesh:
      break;
  }
  return {};
}

// Needs at least one point, as an empty range has no lowest or highest. If all are at one height,
// their blend stays 0.
void blendUpwards(Shape& shape) {
  auto height = [](const Shape::Point& point) { return point.position.y; };
  auto [low, high] = std::ranges::minmax(shape.points, {}, height);
  float span = high.position.y - low.position.y;
  if (span <= 0) return;
  for (Shape::Point& point : shape.points) point.blend = (height(point) - low.position.y) / span;
}

/// Of what is round: the largest.
float radiusOf(const MeshPart& part) {
  using enum MeshPart::Shape;
  // The size of a Ball or Flat is its diameter; a Lathe or Tube has its radii in its points.
  float radius = part.shape == Ball || part.shape == Flat ? 0.5f : 0;
  for (vec2 point : part.profile) radius = std::max(radius, point.x);
  for (glm::vec4 point : part.path) radius = std::max(radius, point.w);
  return radius * std::max(part.size.x, part.size.z);
}

/// The straight lines that follow a whole circle so closely.
float linesRound(float radius, float tolerance) {
  // With n lines, the middle of each lies radius * (1 - cos(pi / n)) inside the circle; this
  // solves that for n. A radius of 1 and a tolerance of 0.01 give 22.2. A tolerance beyond the
  // radius gives 2, since the cosine is held at 0.
  return pi / std::acos(std::max(1 - tolerance / radius, 0.f));
}

}  // namespace

MeshPart coarsened(MeshPart part, float tolerance) {
  using enum MeshPart::Shape;
  auto fewer = [](int count, float enough, int least) {
    // The given count wins over `least`, so a part never gets more than it had. A Flat of 4 sides
    // thus stays a rectangle, while one of many sides can't become one.
    return std::min(count, std::max(saturate<int>(std::ceil(enough)), least));
  };
  // With a tolerance of 0.01, bevels up to 0.02 vanish, and those of a Box up to 0.06 become a
  // single chamfer.
  if (part.bevel <= 2 * tolerance) part.bevel = 0;
  if (part.bevel <= 6 * tolerance && part.shape == Box) part.rings = 0;
  if (part.shape == Box || part.shape == Slab) return part;
  if (part.shape == Ball) {
    const float lines = linesRound(std::max(part.size.y / 2, radiusOf(part)), tolerance);
    // From bottom to top is half a circle, less what is cut off: 22.2 lines make 12 rings. This
    // comes before `sides` is lowered, because `ringsOf` may derive the rings from it.
    part.rings = fewer(ringsOf(part), lines / 2 * (part.to - part.from), 2);
  }
  // What was given many sides is a disc or a rim, whose corners would be noticed; so would those of a Flat.
  const int least = part.sides >= 14 ? 14 : part.shape == Flat ? 6 : part.shape == Tube ? 3 : 4;
  part.sides = fewer(part.sides, linesRound(radiusOf(part), tolerance) * part.arc / 360, least);
  return part;
}

Shape makeShape(const MeshPart& part) {
  constexpr int most = 256;
  if (part.sides < 1 || part.sides > most || part.rings < 0 || part.rings > most)
    throw std::invalid_argument("sides and rings are counted up to 256");
  // A smaller arc may do with one or two sides. A Box doesn't read them.
  if (part.sides < 3 && part.shape != MeshPart::Shape::Box && part.arc >= 360)
    throw std::invalid_argument("nothing is round with fewer than three sides");
  // Builders divide normals by the size. A Flat doesn't, and has no use for a height.
  if (std::min({part.size.x, part.size.y, part.size.z}) <= 0 && part.shape != MeshPart::Shape::Flat)
    throw std::invalid_argument("a size must be greater than 0");
  Shape shape = makeSurface(part);
  if (part.shape != MeshPart::Shape::Flat) blendUpwards(shape);
  return shape;
}

}  // namespace ladle
