#pragma once
#include "engine/paint/painter.hpp"
#include "engine/ui/graphic.hpp"

namespace ladle {

/// Rays that turn slowly behind something precious. They fill the rectangle unless they have a radius; those of the
/// same speed stay in step. Touches pass.
class Rays final : public Graphic {
 public:
  Rays() { catchesTouches_ = false; }
  void setColour(const Colour& colour) { colour_ = colour; }
  void paint(Painter& painter, const Rect& room) override;

 private:
  DESCRIBED(Rays);
  Colour colour_{1, 1, 1, 0.3f};
  RayStyle style_;
  float speed_ = 9;  // degrees a second of unscaled time, clockwise
};

}  // namespace ladle
