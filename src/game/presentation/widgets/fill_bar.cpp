/*
 * Moves a gauge towards a target a little in each frame. SetValue stores the target and notes
 * whether the bar must run over its top; update works out the distance left, lets Glide take a
 * step and hands the result to SetSlider, which also starts and stops the particles. currentValue_
 * is the share before reversing, so reversed_ matters just where the slider is written.
 * ProgressArea puts two labels beside such a bar.
 */
#include "game/presentation/widgets/fill_bar.hpp"

#include <algorithm>
#include <cmath>

#include "engine/ui/graphics/label.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle::world::inline ui {

FIELDS(FillBar, slider_, instantFill_, reversed_, looping_, animDirection_, baseSpeed_, speedByDistance_, fillParticle_,
       forceIfDisabled_, stopParticleOnEnable_, maxValue_, useMaxReachField_, debugabble_)
FIELDS(ProgressArea, fillBar_, previousText_, nextText_)

void FillBar::enabled() {
  if (!stopParticleOnEnable_) ShowParticles(true);
}

void FillBar::ShowParticles(bool isShown) {
  if (fillParticle_) fillParticle_->object().setActive(isShown);
}

/// Halves go to the even percent. What lies beyond its ends would never be reached.
float FillBar::GetNormalized(int value) {
  // With a maximum of 8, a value of 1 is 12.5 percent and gives 0.12, while 3 is 37.5 and gives
  // 0.38; 9 is held at 1.
  if (maxValue_ != 0) return std::clamp(std::nearbyint(float(value) / float(maxValue_) * 100) / 100, 0.f, 1.f);
  if (!std::exchange(hasComplained_, true)) logger_->E("Trying to divide by zero. At FillBar.GetNormalized.");
  return 1;
}

bool FillBar::IsAgainstDirection(float change) const {
  return (animDirection_ == AnimationDirection::Increase && change < 0) ||
         (animDirection_ == AnimationDirection::Decrease && change > 0);
}

void FillBar::SetValue(int value, Filling how) {
  if (!slider_) return;
  maxReached_ = how.max;
  if (instantFill_) return slider_->setShare(GetNormalized(value));
  if (how.forceInstant || (forceIfDisabled_ && !object().isActive() && !how.overrideForceIfDisabled)) {
    currentValue_ = GetNormalized(value);
    loopsToComplete_ = 0;
    if (forceIfDisabled_) slider_->setShare(reversed_ ? 1 - currentValue_ : currentValue_);
  } else if (looping_ && IsAgainstDirection(float(value) - float(targetValue_))) {
    // A looping bar that increases and goes from 80 to 20 has one more top to pass.
    ++loopsToComplete_;
  }
  // Stored after the loop check, which needs the old target.
  targetValue_ = value;
  if (!how.forceInstant) ShowParticles(how.useParticles);
  if (debugabble_) logger_->I("looptoComplete: {0} | value: {1}", {loopsToComplete_, value});
}

void FillBar::update() {
  if (instantFill_ || !slider_) return;
  float target = GetNormalized(targetValue_), distance = target - currentValue_;
  bool empties = useMaxReachField_ && !maxReached_ && target > 0.999f;
  // From 0.8 to 0.2 with one loop pending, the distance is -0.6 + 1.1 = 0.5, so it moves up. At
  // the top it starts again from 0 with 0.2 to go.
  if (loopsToComplete_ > 0) distance += float(loopsToComplete_) + 0.1f;  // so that it does not slow down before its top
  if (debugabble_) logger_->I("currentvalue: {0:F6} | normalized: {1:F6}", {currentValue_, target});

  // Measured before this frame's step, so atRest_ is told from the frame after the one in which a
  // glide lands.
  bool hasArrived = std::abs(distance) < 0.0001f;
  if (hasArrived || (!looping_ && IsAgainstDirection(distance)))
    currentValue_ = target;
  else
    Glide(distance);
  SetSlider(currentValue_);
  if (empties) SetValue(0, {.forceInstant = true});
  if (hasArrived) atRest_();
}

void FillBar::Glide(float distance) {
  float speed = baseSpeed_ * speedByDistance_.at(std::min(std::abs(distance), 1.f));
  // The step is capped by the distance left, so it cannot overshoot: at a speed of 1 and a frame
  // of 0.02 seconds it moves 0.02, but with 0.005 left just that.
  currentValue_ +=
      std::copysign(std::min(speed * float(Loop::current().clock().delta()), std::abs(distance)), distance);
  if (currentValue_ < 1) return;
  currentValue_ = loopsToComplete_ > 0 ? 0 : 1;
  loopsToComplete_ = std::max(loopsToComplete_ - 1, 0);
}

void FillBar::SetSlider(float share) {
  if (reversed_) share = 1 - share;
  bool moves = std::abs(share - slider_->share()) > 0.001f;
  slider_->setShare(share);
  // Told when movement begins or ends, not in each frame.
  if (fillParticle_ && std::exchange(isEmitting_, moves) != moves)
    moves ? fillParticle_->play() : fillParticle_->stop();
}

void ProgressArea::SetPrevious(std::string text) {
  previousText_->setText(std::move(text));
}

void ProgressArea::SetNext(std::string text) {
  nextText_->setText(std::move(text));
}

void ProgressArea::SetText(std::string previous, std::string next) {
  SetPrevious(std::move(previous));
  SetNext(std::move(next));
}

void ProgressArea::Set(int fillValue, std::string previous, std::string next) {
  SetText(std::move(previous), std::move(next));
  SetFill(fillValue);
}

}  // namespace ladle::world::inline ui
