#include "game/service_sim/staff/arrival.hpp"

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/need.hpp"
#include "engine/view/mesh_view.hpp"
#include "game/presentation/effects/drop_in.hpp"
#include "kernel/colour.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// Gives each of the staff a face of his own above the common uniform. It stands on a person's model.
class StaffLooks final : public Component {
 public:
  struct Face {
    Colour skin, hair;
    std::string style;  // "side" is meshes/people/hair/side.json
    DESCRIBED(Face);
  };
  /// The same number always looks the same.
  void Wear(int number);

 private:
  DESCRIBED(StaffLooks);
  std::vector<Face> faces_;
};

FIELDS(StaffLooks::Face, skin, hair, style)
FIELDS(StaffLooks, faces_)

void StaffLooks::Wear(int number) {
  if (faces_.empty()) return;
  const Face& face = faces_[number % faces_.size()];
  auto part = [this](std::string_view path) -> MeshView& { return need<MeshView>(object(), path); };
  part("Body/Head").setTints({face.skin});
  part("Body/Head/Hair").setMesh("meshes/people/hair/" + face.style + ".json");
  part("Body/Head/Hair").setTints({face.hair});
  for (auto* arm : {"Body/Right arm", "Body/Left arm"}) part(arm).setTints({part(arm).tints().at(0), face.skin});
}

void Welcome(Object& person, int number, Arrival arrival) {
  auto* looks = person.getBelow<StaffLooks>();
  if (!looks) return;
  looks->Wear(number);
  if (arrival == Arrival::JustBought) DropIn(looks->object());
}

}  // namespace ladle::world
