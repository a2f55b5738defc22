#pragma once
#include <glm/vec3.hpp>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "engine/ui/graphics/canvas_particles.hpp"
#include "foundation/audio/forward.hpp"
#include "game/world_core/interfaces/flight_over_target_animator.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline ui {

/// Lets a counter or button answer what lands on it: it pulses and sparkles, and now and then plays the
/// ZephAudioPlayer and the HapticPlayer beside it. It tells the counter what is still in the air.
class FlightOverTargetAnimator final : public Component, public IFlightOverTargetAnimator {
 public:
  /// In the place of what was announced before. It is taken back by itself when nothing lands for some seconds, so no
  /// counter can stay behind its balance.
  void FlightStart(zeph::BigNum currencyValue, int flightAmount);
  /// Nothing more will come.
  void Withdraw() { FlightStart(0, 0); }
  void OnFlightOver();
  /// The first text below it flashes red.
  void OnPayInterval() override;

  Event<zeph::BigNum, int>& FlightStartEvent() override { return flightStart_; }
  Event<>& FlightOverEvent() override { return flightOver_; }

 private:
  DESCRIBED(FlightOverTargetAnimator);
  void created() override;
  void Pulse();
  void StartColorTween();
  void Sound(zeph::ZephAudioPlayer* player);
  void AwaitLanding();

  float growDuration_ = 0.1f, shrinkDuration_ = 0.1f, growSize_ = 1.5f;
  float patience_ = 4;  // seconds
  Ref<zeph::ZephAudioPlayer> fineAudioPlayer_;
  Ref<CanvasParticles> sparkles_;

  Ref<Label> text_;
  Colour oldColor_;
  glm::vec3 initialSize_{1};
  int timesPlayed_ = 0, flightAmount_ = 0, toLand_ = 0;
  Tween pulse_, colorTweener_, waiting_;
  Event<zeph::BigNum, int> flightStart_;
  Event<> flightOver_;
};

}  // namespace ladle::world::inline ui
