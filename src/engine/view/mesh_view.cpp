/*
 * Lists views with their scene while they are enabled, and turns a mesh view into an instance to
 * draw. The lists in Views hold plain pointers, so disabled() must take out what enabled() put in
 * before the component goes. A MeshView fetches its mesh in addTo(), at the first drawing that
 * needs it, and keeps it until setMesh() names another.
 */
#include "engine/view/mesh_view.hpp"

#include <algorithm>

#include "engine/mesh/mesh.hpp"
#include "engine/mesh/meshes.hpp"
#include "engine/scene/scene.hpp"

namespace ladle {

FIELDS(MeshView, mesh_, tints_, colour_, values_, valueNames_)
FIELDS(SpriteView, icon_, size_, colour_)
FIELDS(LampView, size_)

void MeshView::enabled() {
  scene().part<Views>().meshes.push_back(this);
}
void MeshView::disabled() {
  std::erase(scene().part<Views>().meshes, this);
}
void SpriteView::enabled() {
  scene().part<Views>().sprites.push_back(this);
}
void SpriteView::disabled() {
  std::erase(scene().part<Views>().sprites, this);
}

void LampView::enabled() {
  scene().part<Views>().lamps.push_back(this);
}
void LampView::disabled() {
  std::erase(scene().part<Views>().lamps, this);
}

void MeshView::setMesh(std::string address) {
  if (address == mesh_) return;
  mesh_ = std::move(address);
  built_ = nullptr;
}

void MeshView::addTo(std::vector<MeshInstance>& instances, Meshes& meshes) {
  // Leaves before the mesh is fetched, so a view that is faded out from the start builds nothing.
  if (mesh_.empty() || colour_.a <= 0) return;
  if (!built_) built_ = meshes.get(mesh_);
  MeshInstance& instance = instances.emplace_back(*built_);
  instance.matrix = glm::mat4x3(object().matrix());
  // Tints beyond the instance's room are ignored; where too few are given, the instance keeps
  // those it began with.
  for (std::size_t i = 0; i < std::min(tints_.size(), instance.tints.size()); ++i)
    instance.tints[i] = tints_[i].packed();
  instance.colour = colour_;
  instance.flash = flash_;
  instance.values = values_;
}

}  // namespace ladle
