/*
 * Lends a product's mesh to the child pieces and shows as many of them as the given share calls
 * for.
 */
#include "game/production/lines/pieces/product_heap.hpp"

#include "engine/prefab/prefab.hpp"
#include "engine/view/mesh_view.hpp"

namespace ladle::world {

FIELDS(ProductHeap)

Task<> ProductHeap::SetProduct(std::string prefabAddress) {
  auto prefab = co_await assets_->LoadAsync<Prefab>(prefabAddress)->GetAwaiter();
  if (!prefab) co_return;
  // Made inactive and destroyed below, since only its mesh is wanted.
  Object& sample = prefab->make(scene(), object().parent(), [](Object& made) { made.setActive(false); });
  if (auto* look = sample.getBelow<MeshView>())
    for (MeshView* piece : object().getAllBelow<MeshView>()) piece->setMesh(look->mesh());
  sample.destroy();
}

void ProductHeap::SetShare(float share) {
  auto& pieces = object().children();
  // Ten pieces at 0.25 show three, because 0, 1 and 2 are below 2.5.
  for (std::size_t i = 0; i < pieces.size(); ++i) pieces[i]->setActive(float(i) < share * float(pieces.size()));
}

}  // namespace ladle::world
