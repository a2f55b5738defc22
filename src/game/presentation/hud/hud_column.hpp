#pragma once
#include "engine/ui/layout.hpp"

namespace ladle::world::inline ui {

/// A column of buttons at an edge of the screen. It closes its gaps; what finds no room in its height begins another
/// column further in. Its `align` names the corner at which it begins, and its width is that of a common button: a
/// wider one keeps to the edge and reaches inwards.
class HudColumn final : public Layout {
 public:
  glm::vec2 contentSize(float) const override { return own().ownSize(); }

 private:
  DESCRIBED(HudColumn);
  void place() override;
};

}  // namespace ladle::world::inline ui
