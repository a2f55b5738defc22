#include "engine/ui/graphics/canvas_trail.hpp"

#include <cmath>

#include <glm/glm.hpp>

#include "engine/paint/painter.hpp"
#include "engine/scene/object.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle {

FIELDS_OF(CanvasTrail, Graphic, seconds_, width_, colour_)

void CanvasTrail::lateUpdate() {
  double now = Loop::current().clock().time();
  while (!marks_.empty() && now - marks_.back().time >= seconds_) marks_.pop_back();
  if (!marks_.empty() && marks_.front().time == now) return;
  marks_.insert(marks_.begin(), {glm::vec2(object().localPosition()), now});
}

void CanvasTrail::paint(Painter& painter, const Rect&) {
  const Pose& pose = object().localPose();
  if (pose.scale.x <= 0 || pose.scale.y <= 0 || seconds_ <= 0) return;
  glm::quat unturn = glm::inverse(pose.rotation);
  glm::vec2 from(0);
  for (const Mark& mark : marks_) {
    glm::vec2 to = glm::vec2(unturn * glm::vec3(mark.position - glm::vec2(pose.position), 0)) / glm::vec2(pose.scale);
    glm::vec2 way = to - from;
    float width = width_ * (1 - float(marks_.front().time - mark.time) / seconds_);
    Painter::Scope scope(painter);
    painter.move(from + way / 2.f);
    painter.turn(glm::degrees(std::atan2(way.y, way.x)));
    painter.box(Rect::around({0, 0}, {glm::length(way) + width, width}), width / 2, {.fill = colour_});
    from = to;
  }
}

}  // namespace ladle
