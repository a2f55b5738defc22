/*
 * Paints a box behind a label and lets both rise and fade in one tween, which switches the object
 * off at its end.
 */
#include "game/presentation/widgets/floating_text.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/paint/look.hpp"
#include "engine/ui/graphics/label.hpp"

namespace ladle::world::inline ui {

FIELDS_OF(FloatingText, Graphic, rise_, duration_, ease_)

Label& FloatingText::Text() const {
  return *Ref(object().get<Label>());
}

void FloatingText::paint(Painter& painter, const Rect& room) {
  // The text gets 24 on the left and right and 10 above and below.
  const glm::vec2 ground = Text().shownLayout().size() + glm::vec2(48, 20);
  painter.box({room.corner + (room.size - ground) / 2.f, ground}, 30,
              {.fill = look::track, .outline = 3, .outlineColour = {1, 1, 1, 0.5f}, .shadow = 5});
}

void FloatingText::Float() {
  Ref<Rectangle> place = Rectangle::of(object());
  Ref<CanvasGroup> group = object().get<CanvasGroup>();
  // Kept from the first call, so that a restart halfway does not climb from there.
  if (!originalLocalY_) originalLocalY_ = place->anchoredPosition().y;
  auto show = [=, this](float way) {
    place->setAnchoredPosition({place->anchoredPosition().x, *originalLocalY_ + rise_ * way});
    // Halfway the alpha is still about 0.94.
    group->setAlpha(1 - way * way * way * way);  // it can be read for most of its way
  };
  tweener_.kill();
  // Set before the object comes on, so that it does not appear in its last, faded state.
  show(0);
  object().setActive(true);
  tweener_ = tweenValue(*this, 0, 1, duration_, show).ease(ease_).onComplete([this] { object().setActive(false); });
}

}  // namespace ladle::world::inline ui
