/*
 * Dresses a person's model with a face picked by number, through tints and a hair mesh on its
 * named parts.
 */
#include "game/service_sim/staff/staff_looks.hpp"

#include "engine/view/mesh_view.hpp"

namespace ladle::world {

FIELDS(StaffLooks::Face, skin, hair, style)
FIELDS(StaffLooks, faces_)

void StaffLooks::Wear(int number) {
  if (faces_.empty()) return;
  // With 3 faces, number 4 wears faces_[1].
  const Face& face = faces_[number % faces_.size()];
  auto part = [this](std::string_view path) -> MeshView& { return *Ref(object().find(path))->get<MeshView>(); };
  part("Body/Head").setTints({face.skin});
  part("Body/Head/Hair").setMesh("meshes/people/hair/" + face.style + ".json");
  part("Body/Head/Hair").setTints({face.hair});
  // An arm's first tint is read back and kept; the skin goes second.
  for (auto* arm : {"Body/Right arm", "Body/Left arm"}) part(arm).setTints({part(arm).tints().at(0), face.skin});
}

}  // namespace ladle::world
