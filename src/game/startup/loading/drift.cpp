#include <cmath>
#include <numbers>

#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/rectangle.hpp"
#include "kernel/clock.hpp"
#include "kernel/describe.hpp"
#include "kernel/loop.hpp"

namespace ladle::inline startup {

/// Keeps a piece of scenery moving while the player waits: it sways about its place, and drives along its parent, out
/// on one side and in on the other.
class Drift final : public Component {
  DESCRIBED(Drift);

  void created() override { home_ = need<Rectangle>(object()).anchoredPosition(); }
  void update() override {
    time_ += float(Loop::current().clock().unscaledDelta());
    Rectangle& own = need<Rectangle>(object());
    glm::vec2 place = home_ + sway_ * std::sin(2 * std::numbers::pi_v<float> * time_ / seconds_);
    if (speed_ != 0)
      place.x = std::remainder(place.x + speed_ * time_, need<Rectangle>(*object().parent()).size().x + own.size().x);
    own.setAnchoredPosition(place);
  }

  glm::vec2 sway_{0, 0};
  float seconds_ = 1;  // of one sway there and back
  float speed_ = 0;    // units a second to the right

  glm::vec2 home_{0, 0};
  float time_ = 0;
};

FIELDS(Drift, sway_, seconds_, speed_)

}  // namespace ladle::inline startup
