/*
 * Lists the described fields of graphics, canvas groups and masks, and works out the area that a
 * mask leaves visible.
 */
#include "engine/ui/graphic.hpp"

#include "engine/ui/rectangle.hpp"

namespace ladle {

FIELDS(Graphic, catchesTouches_)
FIELDS(CanvasGroup, alpha_, (isInteractable_, "interactable"), blocksTouches_, ignoresGroupsAbove_)
FIELDS(Mask, left_, bottom_, right_, top_, radius_)

void Mask::setInsets(float left, float bottom, float right, float top) {
  left_ = left;
  bottom_ = bottom;
  right_ = right;
  top_ = top;
}

Rect Mask::area(const Rectangle& rectangle) const {
  Rect room = rectangle.rect();
  // Insets that overlap leave an empty area instead of a negative one: 60 and 60 in a width of 100
  // give 0.
  return {room.corner + glm::vec2(left_, bottom_),
          glm::max(room.size - glm::vec2(left_ + right_, bottom_ + top_), 0.f)};
}

}  // namespace ladle
