#include "engine/motion/placement_overlay.hpp"

namespace ladle {
namespace {

/// From the top down to the wanted one, or to the bottom.
Placement*& descend(const Object& object, Placement*& from, const Placement* wanted) {
  auto* overlay = from == wanted ? nullptr : dynamic_cast<PlacementOverlay*>(from);
  return overlay ? descend(object, overlay->beneath(object), wanted) : from;
}

}  // namespace

void placeAtBottom(Object& object, Placement& placement) {
  Placement* top = object.placement();
  if (object.isEnding()) top = nullptr;  // its overlays may be gone
  descend(object, top, nullptr) = &placement;
  object.setPlacement(top);
}

void takeBack(Object& object, const Placement& placement, Placement* beneath) {
  Placement* top = object.placement();
  if (object.isEnding()) top = nullptr;
  if (Placement*& found = descend(object, top, &placement); found == &placement) found = beneath;
  object.setPlacement(top);
}

}  // namespace ladle
