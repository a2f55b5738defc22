/*
 * Opens and closes a frame by moving way_ towards 1 or back to 0 in update(), while state_ tells
 * the direction. Each setting out raises journey_; open() and close() wait in arrival(), which
 * compares that number to tell whether their journey was completed or overtaken by another.
 * Enabling the object starts the opening, and a finished closing switches the object off.
 */
#include "engine/ui/frame.hpp"

#include <algorithm>
#include <utility>

#include "engine/scene/object.hpp"
#include "engine/sound/mixer.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/graphic.hpp"
#include "kernel/class.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"
#include "kernel/waits.hpp"

namespace ladle {

FIELDS(Frame, hue_, (isDismissible_, "dismissible"), closeButton_, skipButton_, openSeconds_, closeSeconds_, openSound_,
       closeSound_)
METHODS(Frame, dismiss, skip)

// What it is asked for

Task<bool> Frame::open(Sound sound) {
  object().setActive(true);
  // way_ is kept, so it opens from wherever the closing had come to.
  if (state_ == State::Closing) setOut(State::Opening);
  // Setting out makes the sound due, so muting has to come after it.
  if (sound == Sound::Mute) isSoundDue_ = false;
  co_return co_await arrival() && state_ == State::Open;
}

Task<bool> Frame::close(Sound sound) {
  if (isOpen()) setOut(State::Closing);
  if (state_ == State::Closed) object().setActive(false);  // it may be on below something that is off
  if (sound == Sound::Mute) isSoundDue_ = false;
  co_return co_await arrival();
}

Task<bool> Frame::arrival() {
  int journey = journey_;
  auto isOver = [this, journey] { return journey != journey_ || state_ == State::Open || state_ == State::Closed; };
  if (!isOver()) co_await nextFrameWhen(isOver);
  co_return journey == journey_;
}

void Frame::skip() {
  // The next update() finds the way done and enters Open as usual, so whoever waits for open()
  // gets true.
  if (state_ == State::Opening) way_ = 1;
}

void Frame::dismiss() {
  if (!isDismissible_ || !isOpen()) return;
  if (dismissed_.isEmpty())
    close().forget();
  else
    dismissed_();
}

void Frame::setDismissible(bool dismissible) {
  isDismissible_ = dismissible;
  if (closeButton_) closeButton_->setActive(dismissible);
}

// On its way

void Frame::enabled() {
  setOut(State::Opening);
}

void Frame::disabled() {
  // Switched off while open or on its way, it overtakes the journey, and those who still wait for
  // it get false.
  if (state_ != State::Closed) ++journey_;
  way_ = 0;
  enter(State::Closed);
}

void Frame::setOut(State state) {
  ++journey_;
  isSoundDue_ = true;
  enter(state);
  if (auto* canvas = object().get<Canvas>(); canvas && state == State::Opening) canvas->raise();
}

void Frame::enter(State state) {
  state_ = state;
  if (skipButton_) skipButton_->setActive(state == State::Opening);
  if (auto* group = object().get<CanvasGroup>()) group->setInteractable(state == State::Open);
}

void Frame::update() {
  if (state_ == State::Open) return;
  const std::string& sound = isOpen() ? openSound_ : closeSound_;
  if (std::exchange(isSoundDue_, false) && mixer_ && !sound.empty()) mixer_->play(sound);

  constexpr float longestStep = 0.05f;  // the slow frame in which a screen is filled must not swallow its motion
  float step = std::min(float(Loop::current().clock().unscaledDelta()), longestStep);
  if (isOpen()) {
    // A step that would reach the end lands on 1, which also covers an openSeconds_ of 0 without
    // dividing by it. With 0.2 seconds, a step of 0.05 takes the way from 0.5 to 0.75.
    way_ = step < openSeconds_ * (1 - way_) ? way_ + step / openSeconds_ : 1;
    if (way_ >= 1) enter(State::Open);
  } else if (step < closeSeconds_ * way_) {
    way_ -= step / closeSeconds_;
  } else {
    // Closed comes before switching off: disabled() then leaves journey_ alone, and the waiting
    // close() gets true.
    enter(State::Closed);
    object().setActive(false);
  }
}

}  // namespace ladle
