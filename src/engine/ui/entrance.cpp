#include <glm/vec2.hpp>

#include "engine/paint/painter.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/graphic.hpp"

namespace ladle {

/// How its object comes in with the Frame above it. It leaves the same way backwards, so a frame can turn round at any
/// moment without a jump. Only the picture moves: layouts and touches know the place where it ends.
class Entrance final : public Component, public Effect {
 public:
  void apply(Painter& painter, const Rect& room) const override;

 private:
  DESCRIBED(Entrance);
  glm::vec2 during_{0, 1};  // its part of the frame's way
  // Where it begins
  float scale_ = 1;
  glm::vec2 offset_{0, 0};
  glm::vec2 slide_{0, 0};  // more offset, in shares of its own size

  float spring_ = 0;  // how it swings beyond its end: 0.75 by a fiftieth of the way, 1.7 by a tenth, 3 by a quarter
  float fade_ = 0;    // the share of its time in which it fades in
};

FIELDS(Entrance, during_, scale_, offset_, slide_, spring_, fade_)

void Entrance::apply(Painter& painter, const Rect& room) const {
  const Frame* frame = object().getAbove<Frame>();
  if (!frame || frame->way() >= during_.y) return;
  if (frame->way() <= during_.x) return painter.fade(0);

  float time = (frame->way() - during_.x) / (during_.y - during_.x), rest = 1 - time;
  float missing = rest * rest * ((spring_ + 1) * rest - spring_);  // of the way; less than 0 beyond its end
  if (time < fade_) painter.fade(time / fade_);
  painter.move(room.middle() + (offset_ + slide_ * room.size) * missing);
  painter.scale(glm::vec2(1 + (scale_ - 1) * missing));
  painter.move(-room.middle());
}

}  // namespace ladle
