/*
 * Turns the side of a target on which the hand lies into full pointer settings. A table gives the
 * hand's pivot and direction for each anchor, and the point on the target is derived from that
 * pivot.
 */
#include "game/tutorials/framework/pointer_settings.hpp"

#include <stdexcept>

namespace ladle::world::inline tutorials {
namespace {

struct Side {
  glm::vec2 pivot;
  PointDirection direction;
};

const Side& SideOf(PointerAnchor anchor) {
  using enum PointDirection;
  // Indexed by the anchor's value, so the rows must keep the order of PointerAnchor: BottomRight
  // is 3 and gets pivot (0, 1) and UpperLeft.
  static const Side sides[] = {{{0.5f, 0}, Down}, {{0, 0}, LowerLeft},  {{0, 0.5f}, Left},  {{0, 1}, UpperLeft},
                               {{0.5f, 1}, Up},   {{1, 1}, UpperRight}, {{1, 0.5f}, Right}, {{1, 0}, LowerRight}};
  // The cast makes a negative value huge, so one comparison catches both ends.
  if (std::size_t(anchor) >= std::size(sides)) throw std::out_of_range("anchor");
  return sides[std::size_t(anchor)];
}

}  // namespace

FIELDS(SimplePointerSettings, anchor, pointerSize, pointerAnimation)

UIPointerSettings SimplePointerSettings::GetFullSettings() const {
  return {GetRectAnchored(anchor), GetSelfPivot(anchor), pointerSize, pointerAnimation, GetSelfDirection(anchor)};
}

glm::vec2 SimplePointerSettings::GetSelfPivot(PointerAnchor anchor) {
  return SideOf(anchor).pivot;
}
glm::vec2 SimplePointerSettings::GetRectAnchored(PointerAnchor anchor) {
  // The mirrored pivot makes the two touch from outside: for Top, the hand's (0.5, 0) lies on the
  // target's (0.5, 1).
  return 1.f - SideOf(anchor).pivot;
}
PointDirection SimplePointerSettings::GetSelfDirection(PointerAnchor anchor) {
  return SideOf(anchor).direction;
}

}  // namespace ladle::world::inline tutorials
