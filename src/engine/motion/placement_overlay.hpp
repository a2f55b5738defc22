#pragma once
#include "engine/scene/object.hpp"

namespace ladle {

/// A placement that works on top of another, as an animation does on the layout.
class PlacementOverlay : public Placement {
 public:
  /// Its record of the placement that lies under it on an object, for others to read and to change.
  virtual Placement*& beneath(const Object& object) = 0;

 protected:
  ~PlacementOverlay() = default;
};

/// Makes it the object's placement under all overlays.
void placeAtBottom(Object& object, Placement& placement);
/// Takes a placement out of the object's, however many lie on it. Those close up on what it lay on.
void takeBack(Object& object, const Placement& placement, Placement* beneath = nullptr);

}  // namespace ladle
