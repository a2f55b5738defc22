#include "engine/mesh/mesh.hpp"

#include <cmath>
#include <stdexcept>

#include <glm/glm.hpp>

#include "engine/mesh/mesh_recipe.hpp"
#include "engine/mesh/shape.hpp"
#include "engine/space/space.hpp"

namespace ladle {

FIELDS(MeshPart, shape, at, turn, size, colour, endColour, tint, bevel, sides, rings, from, to, arc, profile, path,
       mesh, (isMirrored, "mirrored"), copies, step, spin)
FIELDS(MeshRecipe, parts, tints, light, surface)

namespace {

constexpr int deepest = 8;   // meshes within meshes; more means that one contains itself
constexpr int most = 10000;  // parts, with their copies and those of meshes within

struct TooManyParts : std::length_error {
  TooManyParts() : length_error("it has more than 10,000 parts") {}
};

glm::vec3 toVector(const Colour& colour) {
  return {colour.r, colour.g, colour.b};
}

class Builder {
 public:
  Builder(const RecipeFinder& find, std::vector<std::string>& problems, float tolerance)
      : find_(find), problems_(problems), tolerance_(tolerance) {}

  /// Tints are baked in where the recipe is only a part of the mesh.
  void addAll(const MeshRecipe& recipe, const glm::mat4& place, const glm::vec3& light, int depth) {
    for (std::size_t i = 0; i < recipe.parts.size(); ++i) {
      MeshPart part = recipe.parts[i];
      bool isTinted = part.tint > 0 && std::size_t(part.tint) <= recipe.tints.size();
      glm::vec3 partLight = light * recipe.light;
      if (depth && isTinted) partLight *= toVector(recipe.tints[std::size_t(part.tint - 1)]);
      if (depth || !isTinted) part.tint = 0;
      try {
        addCopies(part, place, partLight, depth);
      } catch (const std::invalid_argument& error) {
        problems_.push_back("parts[" + std::to_string(i) + "]: " + error.what());
      }
    }
  }

  Mesh mesh;

 private:
  void addCopies(const MeshPart& part, const glm::mat4& place, const glm::vec3& light, int depth) {
    for (int i = 0; i < part.copies; ++i) {
      glm::mat4 spun = toMatrix({glm::vec3(0), fromEuler({0, part.spin * float(i), 0})});
      glm::mat4 copy = spun * toMatrix({part.at + part.step * float(i), fromEuler(part.turn)});
      add(part, place * copy, light, depth);
      if (part.isMirrored) add(part, place * toMatrix({glm::vec3(0), {1, 0, 0, 0}, {-1, 1, 1}}) * copy, light, depth);
    }
  }

  void add(const MeshPart& part, const glm::mat4& place, const glm::vec3& light, int depth) {
    if (++added_ > most) throw TooManyParts();
    if (part.shape == MeshPart::Shape::Mesh) {
      auto recipe = find_ ? find_(part.mesh) : nullptr;
      if (!recipe) throw std::invalid_argument("there is no mesh \"" + part.mesh + '"');
      if (depth == deepest) throw std::invalid_argument('"' + part.mesh + "\" contains itself");
      glm::mat4 sized = place * toMatrix({glm::vec3(0), {1, 0, 0, 0}, part.size});
      addAll(*recipe, sized, light * toVector(part.colour), depth + 1);
      return;
    }
    const float scale = glm::length(glm::vec3(place[1]));
    emit(makeShape(tolerance_ > 0 ? coarsened(part, tolerance_ / scale) : part), part, place, light);
  }

  void emit(const Shape& shape, const MeshPart& part, const glm::mat4& place, const glm::vec3& light) {
    std::size_t first = mesh.vertices.size();
    if (first + shape.points.size() > 65536) throw std::invalid_argument("a mesh holds 65,536 points at most");
    glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));
    glm::vec3 from = toVector(part.colour) * light, to = toVector(part.endColour.value_or(part.colour)) * light;
    for (const Shape::Point& point : shape.points) {
      glm::vec3 normal = glm::normalize(turn * point.normal) * 127.f;
      auto byte = [](float value) { return std::int8_t(std::lround(value)); };
      mesh.vertices.push_back({glm::vec3(place * glm::vec4(point.position, 1)),
                               {byte(normal.x), byte(normal.y), byte(normal.z), 0},
                               glm::mix(from, to, point.blend),
                               std::uint8_t(part.tint),
                               part.shape != MeshPart::Shape::Flat});
    }
    for (auto [a, b, c] : shape.triangles)
      addTriangle(first + std::size_t(a), first + std::size_t(b), first + std::size_t(c));
  }

  void addTriangle(std::size_t a, std::size_t b, std::size_t c) {
    auto& points = mesh.vertices;
    glm::vec3 across = glm::cross(points[b].position - points[a].position, points[c].position - points[a].position);
    if (glm::length(across) < 1e-6f) return;  // at the tip of something round
    float outside = 0;
    for (std::size_t corner : {a, b, c})
      for (int axis : {0, 1, 2}) outside += across[axis] * float(points[corner].normal[std::size_t(axis)]);
    if (outside > 0) std::swap(b, c);
    for (std::size_t corner : {a, b, c}) mesh.indices.push_back(std::uint16_t(corner));
  }

  const RecipeFinder& find_;
  std::vector<std::string>& problems_;
  float tolerance_;
  int added_ = 0;
};

}  // namespace

Mesh buildMesh(const MeshRecipe& recipe, const RecipeFinder& find, std::vector<std::string>& problems,
               float tolerance) {
  Builder builder(find, problems, tolerance);
  try {
    builder.addAll(recipe, glm::mat4(1), glm::vec3(1), 0);
  } catch (const TooManyParts& error) {
    problems.push_back(error.what());
  }
  Mesh& mesh = builder.mesh;
  for (std::size_t i = 0; i < std::min(mesh.tints.size(), recipe.tints.size()); ++i)
    mesh.tints[i] = recipe.tints[i].packed();
  mesh.surface = recipe.surface;
  if (!mesh.vertices.empty()) mesh.low = mesh.high = mesh.vertices.front().position;
  for (const Mesh::Vertex& vertex : mesh.vertices) {
    mesh.low = glm::min(mesh.low, vertex.position);
    mesh.high = glm::max(mesh.high, vertex.position);
  }
  return std::move(mesh);
}

}  // namespace ladle
