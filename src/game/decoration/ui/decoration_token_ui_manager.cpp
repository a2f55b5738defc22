/*
 * Slides a panel up or down by tweening the y of its anchored position between the hidden and the
 * open value.
 */
#include "game/decoration/ui/decoration_token_ui_manager.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/rectangle.hpp"

namespace ladle::world::inline ui {

FIELDS(DecorationTokenUIManager, hiddenYValue_, openYValue_, animEase_, animDuration_)

Tween DecorationTokenUIManager::SlideTo(float y) {
  // Read from the panel itself, so a slide that replaces another goes on from where that one
  // stopped.
  float from = need<Rectangle>(object()).anchoredPosition().y;
  slide_.kill();
  slide_ = tweenValue(*this, from, y, animDuration_, [this](float now) { SetHeight(now); }).ease(animEase_);
  return slide_;
}

void DecorationTokenUIManager::SetHeight(float y) {
  Rectangle& panel = need<Rectangle>(object());
  panel.setAnchoredPosition({panel.anchoredPosition().x, y});
}

}  // namespace ladle::world::inline ui
