/*
 * Opens and closes a part of the interface by one number, way_, from 0 for closed to 1 for open.
 * SetVisualState and Peek animate it through Show, which sets opacity, touch and layout, while
 * apply shifts the painted picture.
 */
#include "game/presentation/panels/openable_ui_element.hpp"

#include <algorithm>

#include "engine/motion/object_tweens.hpp"
#include "engine/paint/painter.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/layout.hpp"

namespace ladle::world::inline ui {

FIELDS(OpenableUIElement, uniqueIdentifier_, closedOffset_)

void OpenableUIElement::created() {
  if (gate_) gate_->RegisterUIElement(*this);
}

void OpenableUIElement::SetVisualState(bool state, float speed, bool force) {
  if (uniqueIdentifier_ != "worldIntro") {  // which only wants to be told
    // Set before Show, which reads state_ to decide about touches.
    state_ = state;
    motion_.kill();
    if (force)
      Show(state ? 1 : 0);
    else
      motion_ = tweenValue(*this, way_, state ? 1 : 0, speed, [this](float way) { Show(way); }).ease(Ease::OutSine);
  }
  // Listeners hear of the state at once, not when the motion ends.
  stateChanged_(state);
}

void OpenableUIElement::Peek() {
  constexpr double slide = 0.2, stay = 2.5;
  if (state_) return;
  motion_.kill();
  // Anything above 0 makes the LayoutItem count, so the place is there before the slide starts.
  Show(std::max(way_, 0.01f));
  auto slideTo = [this](float from, float to) {
    return tweenValue(*this, from, to, slide, [this](float way) { Show(way); }).ease(Ease::OutSine);
  };
  motion_ = Sequence(*this).append(slideTo(way_, 1)).wait(stay).append(slideTo(1, 0)).play(scene());
}

void OpenableUIElement::Show(float way) {
  way_ = way;
  auto* found = object().get<CanvasGroup>();
  CanvasGroup& group = found ? *found : object().add<CanvasGroup>();
  group.setAlpha(way);
  group.setBlocksTouches(state_);
  auto* item = object().get<LayoutItem>();
  if (item && item->isIgnored() != (way <= 0)) item->setIgnored(way <= 0);
}

void OpenableUIElement::apply(Painter& painter, const Rect&) const {
  // With an offset of -200 and way_ at 0.25, the picture is moved by -150.
  if (way_ < 1) painter.move(closedOffset_ * (1 - way_));
}

}  // namespace ladle::world::inline ui
