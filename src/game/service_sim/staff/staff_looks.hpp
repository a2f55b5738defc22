#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/object.hpp"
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

}  // namespace ladle::world
