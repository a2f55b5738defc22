#pragma once
#include <optional>
#include <string>
#include <vector>

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "kernel/colour.hpp"
#include "kernel/describe.hpp"

namespace ladle {

/// One piece of a mesh: a shape, where it stands and how it is coloured. Everything is in units and degrees.
struct MeshPart {
  /// Box    stands on its place; `bevel` takes off its edges, with `rings` steps for a truly round one
  /// Ball   has its centre there; `from` and `to` cut it like an egg, 0 at the bottom, 1 at the top
  /// Lathe  turns `profile` (radius, height) about the upright axis
  /// Tube   runs along `path` (x, y, z, radius), with round ends
  /// Slab   raises the outline `profile` (x, y) to `size.z`, with `bevel`
  /// Flat   lies there, seen from above; 4 sides make a rectangle, more an ellipse
  /// Mesh   is everything of another recipe, `mesh`; its tinted parts keep their own colours
  enum class Shape { Box, Ball, Lathe, Tube, Slab, Flat, Mesh };
  friend ENUM(Shape, Box, Ball, Lathe, Tube, Slab, Flat, Mesh);

  Shape shape = Shape::Box;
  glm::vec3 at{0};
  glm::vec3 turn{0};  // Euler degrees
  glm::vec3 size{1};  // multiplies the points of shapes that are made of points

  Colour colour;
  std::optional<Colour> endColour;  // at the top; at the rim of a Flat
  int tint = 0;                     // 1 to 4: multiplied by that colour of the object

  float bevel = 0;
  int sides = 8;  // round the upright axis, or round a tube
  int rings = 0;  // from bottom to top; 0: half of the sides
  float from = 0, to = 1;
  float arc = 360;  // degrees of a Lathe or round Flat, to both sides of its front
  std::vector<glm::vec2> profile;
  std::vector<glm::vec4> path;
  std::string mesh;

  // Repetition. Each copy is moved by `step` from the one before, and turned by `spin` about the mesh's upright axis.
  bool isMirrored = false;  // also on the other side, at -x
  int copies = 1;
  glm::vec3 step{0};
  float spin = 0;
  DESCRIBED(MeshPart);
};

/// A mesh as data, "meshes/chair.json". It looks along z and stands on y = 0.
struct MeshRecipe {
  std::vector<MeshPart> parts;
  std::vector<Colour> tints;  // what tint 1 to 4 are where an object says nothing else
  float light = 1;            // people are a little brighter than their surroundings
  /// How pixels are coloured beyond the plain way: statements in the shader language that change `colour` (vec4), and
  /// may read `place` (vec3, in the mesh's own space) and `values` (vec4, set by the object).
  std::string surface;
  DESCRIBED(MeshRecipe);
};

}  // namespace ladle
