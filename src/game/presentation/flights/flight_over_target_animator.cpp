/*
 * Answers landings on a counter with a pulse, sparkles and sound, and passes announcements and
 * landings on as events. FlightStart sets how many are expected, and OnFlightOver counts them
 * down. Both restart one timer, which withdraws the announcement if the rest fail to come.
 */
#include "game/presentation/flights/flight_over_target_animator.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "game/presentation/widgets/haptic_player.hpp"

namespace ladle::world::inline ui {

FIELDS(FlightOverTargetAnimator, growDuration_, shrinkDuration_, growSize_, patience_, fineAudioPlayer_, sparkles_)

void FlightOverTargetAnimator::created() {
  initialSize_ = object().localScale();
  text_ = object().getBelow<Label>();
  if (text_) oldColor_ = text_->colour();
}

void FlightOverTargetAnimator::FlightStart(zeph::BigNum currencyValue, int flightAmount) {
  flightStart_(currencyValue, flightAmount);
  toLand_ = flightAmount_ = flightAmount;
  AwaitLanding();
}

void FlightOverTargetAnimator::AwaitLanding() {
  waiting_.kill();
  // Each landing grants the full patience_ again. Withdraw announces 0, which starts no new wait,
  // so this cannot go round in circles.
  if (toLand_ > 0) waiting_ = Sequence(*this).wait(patience_).play(scene()).onComplete([this] { Withdraw(); });
}

void FlightOverTargetAnimator::OnFlightOver() {
  constexpr int few = 5;  // each of so few is heard; of more, every third
  --toLand_;
  AwaitLanding();
  Pulse();
  if (sparkles_) sparkles_->play();
  // Up to 5 elements hold this at 1, so each is heard. For more, a count that starts from 0 sounds
  // at landings 1, 4, 7 and 10.
  timesPlayed_ = flightAmount_ <= few ? 1 : timesPlayed_ + 1;
  if (timesPlayed_ % 3 == 1) Sound(object().get<zeph::ZephAudioPlayer>());
  flightOver_();
}

void FlightOverTargetAnimator::OnPayInterval() {
  Pulse();
  StartColorTween();
  Sound(fineAudioPlayer_.get());
}

void FlightOverTargetAnimator::Sound(zeph::ZephAudioPlayer* player) {
  if (player) player->Play();
  if (auto* haptics = object().get<HapticPlayer>()) haptics->Play();
}

/// It goes on from the size that the one before has left.
void FlightOverTargetAnimator::Pulse() {
  // Two pulses at once would fight over the scale. Both steps aim at multiples of initialSize_, so
  // quick landings do not add up.
  pulse_.kill();
  pulse_ = Sequence(*this)
               .append(scaleTo(object(), initialSize_ * growSize_, growDuration_))
               .append(scaleTo(object(), initialSize_, shrinkDuration_))
               .play(scene());
}

void FlightOverTargetAnimator::StartColorTween() {
  if (!text_) return;
  auto towards = [this](Colour goal, float seconds) {
    // The text may go while the tween runs, so it is checked at each step.
    return tweenValue(*this, 0, 1, seconds, [text = text_, goal](float way) {
      if (text) text->setColour(mix(text->colour(), goal, way));
    });
  };
  colorTweener_.kill();
  // A flash cut short leaves a reddish text, so the next one begins from the old colour.
  text_->setColour(oldColor_);
  colorTweener_ = Sequence(*this)
                      .append(towards({1, 0, 0, 1}, growDuration_))
                      .append(towards(oldColor_, shrinkDuration_))
                      .play(scene());
}

}  // namespace ladle::world::inline ui
