#pragma once
#include "engine/scene/object.hpp"
#include "game/agents/agent.hpp"
#include "game/service_sim/staff/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

inline namespace quor_audio {
class QuorAudioMusicPlayer;
}
class IBoostedCarManager;

/// The figure of the cook boost. He comes by car, runs in, and storms up and down behind the cooks, yelling. He cooks
/// nothing himself: it is the CookManager who hurries them.
class BoostedCook final : public SingleAgent {
 public:
  INJECT(BoostedCook, (IBoostedCarManager & cars, Named<Object&, "BoostedCookPoint"> waitingPoint));

  // The boost's states
  /// In his car.
  Task<> PrepareBoost();
  /// Beside it.
  void BoostAvailable();
  Event<> BoostCookActivated, BoostCookDeactivated;
  /// Into the car, and away.
  void BoostGone();

  /// He passes this one too, from his next turn on.
  void AddCounterTop(const CounterTop& counterTop);

  // For his behaviour
  Ref<Object> GetSpawnPoint() const { return waitingPoint_; }
  /// Of the row of counter tops; none while there is none.
  Ref<Object> FirstEnd() const { return firstEnd_; }
  Ref<Object> LastEnd() const { return lastEnd_; }
  /// From one to the other.
  float LegTime() const { return LerpDurationBetweenPoints * float(counterTops_); }
  void StartYellingCooks();
  void StopYellingCooks();

 private:
  DESCRIBED(BoostedCook);
  void OnAwake() override;

  float LerpDurationBetweenPoints = 1;
  int upperBodyLayer_ = 1;
  float upperBodyWeight_ = 1;
  Ref<QuorAudioMusicPlayer> music_;

  IBoostedCarManager* cars_ = nullptr;
  Ref<Object> waitingPoint_, firstEnd_, lastEnd_;
  int counterTops_ = 0;
};

}  // namespace ladle::world
