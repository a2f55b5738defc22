#include <cmath>

#include "engine/paint/painter.hpp"
#include "engine/ui/graphic.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle {

/// Rays that turn slowly behind something precious. They fill the rectangle unless they have a radius; those of the
/// same speed stay in step. Touches pass.
class Rays final : public Graphic {
 public:
  Rays() { catchesTouches_ = false; }
  void paint(Painter& painter, const Rect& room) override;

 private:
  DESCRIBED(Rays);
  Colour colour_{1, 1, 1, 0.3f};
  RayStyle style_;
  float speed_ = 9;  // degrees a second of unscaled time, clockwise
};

FIELDS_OF(Rays, Graphic, colour_, speed_, (style_.count, "count"), (style_.radius, "radius"), (style_.corner, "corner"))

void Rays::paint(Painter& painter, const Rect& room) {
  style_.turn = float(std::fmod(Loop::current().clock().unscaledTime() * double(speed_), 360.0));
  painter.rays(room, colour_, style_);
}

}  // namespace ladle
