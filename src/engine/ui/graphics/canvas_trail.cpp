/*
 * Remembers where the object was a moment ago and paints a drop that points there. lateUpdate adds
 * the newest place in front and drops old ones from the back; paint needs only the oldest.
 */
#include "engine/ui/graphics/canvas_trail.hpp"

#include <algorithm>
#include <cmath>

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/paint/painter.hpp"
#include "engine/scene/object.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle {

FIELDS_OF(CanvasTrail, Graphic, seconds_, width_, colour_)

void CanvasTrail::lateUpdate() {
  double now = Loop::current().clock().time();
  while (!marks_.empty() && now - marks_.back().time >= seconds_) marks_.pop_back();
  // While the clock stands still nothing is added, as such marks would not age and would pile up.
  if (!marks_.empty() && marks_.front().time == now) return;
  marks_.insert(marks_.begin(), {glm::vec2(object().localPosition()), now});
}

void CanvasTrail::paint(Painter& painter, const Rect&) {
  const Pose& pose = object().localPose();
  if (marks_.empty() || pose.scale.x <= 0 || pose.scale.y <= 0) return;
  glm::vec3 back(marks_.back().position - glm::vec2(pose.position), 0);
  // The marks are in the parent's space, but painting happens in the object's own, so its turn and
  // scale are undone. The check above keeps zero out of this division.
  glm::vec2 end = glm::vec2(glm::inverse(pose.rotation) * back) / glm::vec2(pose.scale);
  constexpr float longest = 6;  // in widths: after a slow frame it would be a beam
  const float length = std::min(glm::length(end), longest * width_);
  if (length <= width_ / 2) return;
  Painter::Scope scope(painter);
  painter.turn(glm::degrees(std::atan2(end.x, -end.y)));  // the drop's tip points down
  painter.bubble(Rect::around({0, 0}, glm::vec2(width_)), width_ / 2, {0, -length}, {.fill = colour_});
}

}  // namespace ladle
