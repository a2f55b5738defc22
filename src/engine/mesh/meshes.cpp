#include "engine/mesh/meshes.hpp"

#include <string>
#include <vector>

#include "engine/content/content.hpp"
#include "engine/mesh/mesh.hpp"
#include "engine/mesh/mesh_recipe.hpp"

namespace ladle {
namespace {

MeshRecipe placeholder() {
  MeshPart box;
  box.colour = {1, 0, 0.8f, 1};
  return {{box}, {}, 1, {}};
}

}  // namespace

Meshes::Meshes(Content& content) : content_(content) {}

std::shared_ptr<const Mesh> Meshes::get(std::string_view address) {
  if (auto known = built_.find(address); known != built_.end()) return known->second;
  auto find = [this](const std::string& name) { return content_.get<MeshRecipe>(name); };
  auto recipe = find(std::string(address));
  std::vector<std::string> problems;
  auto mesh = std::make_shared<Mesh>(buildMesh(recipe ? *recipe : placeholder(), find, problems));
  // One of few triangles has nothing to spare, and may be stretched far beyond the size that it was built in.
  constexpr std::size_t few = 20;
  if (problems.empty() && mesh->indices.size() / 3 > few)
    mesh->fromAfar = std::make_shared<const Mesh>(buildMesh(*recipe, find, problems, Mesh::toleranceFromAfar));
  for (const std::string& problem : problems) content_.complain(std::string(address) + ": " + problem);
  return built_.emplace(address, std::move(mesh)).first->second;
}

}  // namespace ladle
