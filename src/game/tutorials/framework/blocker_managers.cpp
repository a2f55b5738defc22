/*
 * Lays four panels round a hole that follows a tracked rectangle, once to catch touches and once
 * to dim the view. A tracker calls SetForRect() with pixels, and Surround() turns them into panel
 * offsets in canvas units. Each manager hands itself to its wrapper on injection, and calls reach
 * it from there. Dropping the tracking subscription freezes the hole where it is.
 */
#include "game/tutorials/framework/blocker_managers.hpp"

#include <cmath>

#include "engine/scene/scene.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/tracking/ui_tracker.hpp"
#include "game/tutorials/framework/shade.hpp"
#include "kernel/clock.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline tutorials {

FIELDS(BlockerPanels, topBlocker_, bottomBlocker_, leftBlocker_, rightBlocker_)
FIELDS_OF(UIBlockerManager, BlockerPanels, raycaster_, debugMode_, color_)
FIELDS_OF(UIVisualBlockerManager, BlockerPanels, center_, lerpSpeed_)

void BlockerPanels::created() {
  object().setActive(false);
}

Rect BlockerPanels::Surround(Rect pixels) {
  const glm::vec2 screen = scene().screen();
  // On whole pixels, where two panels that meet neither overlap nor gape.
  auto place = [&](glm::vec2 pixel) {
    return glm::round(glm::clamp(pixel, glm::vec2(0), screen)) / Canvas::scaleOn(screen);
  };
  // A rectangle wholly off the screen leaves a hole of no size: on a screen 1000 wide, x from 1100
  // to 1200 clamps to 1000 twice. The outer max does the same for a rectangle whose end lies
  // before its corner.
  const glm::vec2 low = place(pixels.corner), high = glm::max(low, place(pixels.end()));
  topBlocker_->setOffsets({0, high.y}, {0, 0});
  bottomBlocker_->setOffsets({0, 0}, {0, low.y});
  leftBlocker_->setOffsets({0, low.y}, {low.x, high.y});
  rightBlocker_->setOffsets({high.x, low.y}, {0, high.y});
  return {low, high - low};
}

std::vector<Shade*> BlockerPanels::Shades() const {
  return object().getAllBelow<Shade>();
}

// Touches

void UIBlockerManager::Inject(UIBlockerWrapper& wrapper) {
  wrapper.realInstance = this;
}

void UIBlockerManager::Activate(zeph::UITracker& tracker) {
  // Stops a hide that still counts its frames, which would otherwise switch these panels off again
  // under the new target.
  hiding_.cancel();
  object().setActive(true);
  tracking_ = tracker.BindToRect([this](Rect rect) { SetForRect(rect); });
}

void UIBlockerManager::Deactivate() {
  tracking_ = {};
  // A fresh source is in place before the old one is cancelled, so a second call starts the count
  // of frames anew.
  std::exchange(hiding_, CancelSource()).cancel();
  HideSoon(hiding_.token()).forget();
}

Task<> UIBlockerManager::HideSoon(CancelToken token) {
  for (int frame = 0; frame < FrameDelayCount; ++frame) co_await nextFrame(token);
  object().setActive(false);
}

void UIBlockerManager::DebugChanged() {
  for (Shade* shade : Shades()) shade->setColour(debugMode_ ? color_ : Shade::clear);
}

// Colour

void UIVisualBlockerManager::Inject(UIVisualBlockerWrapper& wrapper) {
  wrapper.realInstance = this;
}

void UIVisualBlockerManager::SetTarget(zeph::UITracker& tracker) {
  object().setActive(true);
  tracking_ = tracker.BindToRect([this](Rect rect) { SetForRect(rect); });
}

void UIVisualBlockerManager::Deactivate() {
  tracking_ = {};
  object().setActive(false);
  HardSetColor(Shade::clear);
}

void UIVisualBlockerManager::SetForRect(Rect rect) {
  // At the screen's edge there is still room for the golden frame around the hole.
  const glm::vec2 screen = scene().screen();
  // The rim is in canvas units, the rectangle in pixels: a rim of 10 units at scale 2 would keep
  // 20 pixels free.
  const float frame = Shade::rimOutside * Canvas::scaleOn(screen);
  const glm::vec2 low = glm::max(rect.corner, frame), high = glm::min(rect.end(), screen - frame);
  // Near an edge the two limits can cross. With 20 pixels kept free on a width of 1000, x from 990
  // to 1000 gives low 990 and high 980, so the size is held at 0.
  const Rect hole = Surround({low, glm::max(high - low, 0.f)});
  center_->setOffsets(hole.corner, hole.end());
}

void UIVisualBlockerManager::SetColor(Colour color) {
  std::exchange(fading_, CancelSource()).cancel();
  FadeTo(color, fading_.token()).forget();
}

Task<> UIVisualBlockerManager::FadeTo(Colour target, CancelToken token) {
  // The shades are coloured together, so the first speaks for all. There must be at least one, or
  // at() throws.
  const Shade& first = *Shades().at(0);
  while (true) {
    // The step follows the frame's length: at speed 2 and 0.02 seconds a channel moves 0.04, so
    // from 0 to 0.5 takes 13 frames.
    HardSetColor(MoveColorTowards(first.colour(), target, lerpSpeed_ * float(Loop::current().clock().delta())));
    if (first.colour() == target) co_return;
    co_await nextFrame(token);
  }
}

void UIVisualBlockerManager::HardSetColor(Colour color) {
  for (Shade* shade : Shades()) shade->setColour(color);
}

Colour UIVisualBlockerManager::MoveColorTowards(Colour current, Colour target, float movement) {
  auto move = [movement](float from, float to) {
    // Lands on the target itself once the gap is no wider than the step. FadeTo() compares for
    // equality and would not end if this overshot.
    return std::abs(to - from) <= movement ? to : from + std::copysign(movement, to - from);
  };
  return {move(current.r, target.r), move(current.g, target.g), move(current.b, target.b), move(current.a, target.a)};
}

}  // namespace ladle::world::inline tutorials
