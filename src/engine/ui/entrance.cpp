#include "engine/ui/entrance.hpp"

#include "engine/paint/painter.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/frame.hpp"

namespace ladle {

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
