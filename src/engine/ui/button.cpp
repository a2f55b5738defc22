/*
 * Shows how buttons and toggles give way to a finger, and passes on what a tap causes. Press and
 * release only note the time in PressMotion; apply() works out the scale from it at each painting,
 * so nothing has to be updated in between. Taps lead to click() or setOn(), which run the call
 * from the data before the event's listeners.
 */
#include "engine/ui/button.hpp"

#include <algorithm>

#include "engine/motion/ease.hpp"
#include "engine/paint/look.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle {

FIELDS_OF(Button, Graphic, (isInteractable_, "interactable"), turnsGrey_, sound_, call_)
FIELDS_OF(Toggle, Graphic, isOn_, (isInteractable_, "interactable"), mark_, offMark_, call_)

namespace {

double now() {
  return Loop::current().clock().unscaledTime();
}

// Scales about the middle of the room: the origin moves there and, after scaling, back again.
void give(Painter& painter, const Rect& room, const PressMotion& motion) {
  float scale = motion.scale();
  if (scale == 1) return;
  painter.move(room.middle());
  painter.scale({scale, scale});
  painter.move(-room.middle());
}

}  // namespace

// Motion

void PressMotion::press() {
  pressed_ = now();
  // A release far in the future keeps scale() in its first phase until the real one comes.
  released_ = 1e9;
}
void PressMotion::release() {
  released_ = now();
}

float PressMotion::scale() const {
  constexpr double down = 0.06, back = 0.18, top = 0.45;  // a part of the way back leads over the rest
  constexpr float smallest = 0.92f, largest = 1.05f;
  // Pressed at 10 and released at 10.02, it still shrinks until 10.06, is largest at 10.141 and
  // rests at 1 from 10.24.
  double time = now(), begin = std::max(released_, pressed_ + down);  // also the quickest tap is seen
  if (time < begin) return 1 - (1 - smallest) * ease(Ease::OutQuad, float(std::min((time - pressed_) / down, 1.0)));
  double way = (time - begin) / back;
  if (way >= 1) return 1;
  if (way < top) return smallest + (largest - smallest) * ease(Ease::InOutSine, float(way / top));
  return largest - (largest - 1) * ease(Ease::InOutSine, float((way - top) / (1 - top)));
}

// Button

void Button::pressed(const Pointer&) {
  motion_.press();
  held_(true);
}

void Button::released(const Pointer&) {
  motion_.release();
  held_(false);
}

void Button::click() {
  call_();
  clicked_();
}

void Button::apply(Painter& painter, const Rect& room) const {
  give(painter, room, motion_);
  if (!isInteractable_ && turnsGrey_) painter.grey();
}

// Toggle

void Toggle::created() {
  setQuietly(isOn_);
}

void Toggle::setQuietly(bool on) {
  // created() passes the value it already has, so the marks are set but the knob does not slide.
  if (on != isOn_) turned_ = now();
  isOn_ = on;
  if (mark_) mark_->setActive(on);
  if (offMark_) offMark_->setActive(!on);
}

void Toggle::setOn(bool on) {
  if (on == isOn_) return;
  setQuietly(on);
  call_(on);
  changed_(on);
}

void Toggle::paint(Painter& painter, const Rect& room) {
  if (mark_) return;
  float way = ease(Ease::OutBack, float(std::min((now() - turned_) / 0.2, 1.0)));
  float share = isOn_ ? way : 1 - way, half = room.size.y / 2;
  const look::Hue& ground = isOn_ ? look::buy : look::tooDear;
  painter.box(room, half, {.fill = ground.lip, .fillBelow = ground.face, .outline = 5, .outlineColour = look::ink});
  // The knob's middle rests half a height from either end: in a room of 100 by 40 it goes from 20
  // to 80. OutBack carries it a little beyond on the way.
  glm::vec2 knob = room.corner + glm::vec2(half + share * (room.size.x - 2 * half), half);
  ShapeStyle face = look::button(look::plain);
  face.gloss = {0, 0, 0, 0};
  face.lip = half * 0.2f;
  face.shadow = 0;
  painter.disc(knob, half - 2, face);
}

void Toggle::apply(Painter& painter, const Rect& room) const {
  give(painter, room, motion_);
  if (!isInteractable_) painter.grey();
}

}  // namespace ladle
