#pragma once
#include "game/agents/behaviour.hpp"
#include "game/service_sim/staff/forward.hpp"

namespace ladle::world {

/// A waiter's day: one job after the other, and between them a waiting point or the dance floor. Whatever changes his
/// plans ends the present run and starts a new one, so a waiter who stands about costs nothing.
class WaiterBehaviour final : public BaseBehaviour {
 public:
  WaiterBehaviour(Waiter& waiter, WaiterTable& places);
  InterruptibleType GetInterruptibleType() const override { return InterruptibleType::NotInterruptible; }
  BehaviourType GetBehaviourType() const override { return BehaviourType::Waiter; }

  void NewJob() { StartRun(Heading::Anywhere); }
  void JukeboxPlaying();
  void JukeboxStopped();

 private:
  /// Which waiting point he takes when he finds nothing to do.
  enum class Heading { Anywhere, HisOwnPoint };

  void OnStart() override { StartRun(Heading::HisOwnPoint); }
  void OnResume() override { StartRun(Heading::HisOwnPoint); }
  void OnPause() override { OnCanceled(); }
  void OnCanceled() override;

  void StartRun(Heading heading);
  Task<> Run(CancelToken run, Heading heading);
  Task<> Deliver(CancelToken run);
  Task<> TakeOrder(CancelToken run);
  Task<> Rest(CancelToken run, Heading heading);
  void LeaveWaitingPoint();
  void LeaveDancePoint();

  Waiter& waiter_;
  Ref<WaiterTable> places_;
  CancelSource run_;
  bool musicPlaying_ = false;
  Ref<Object> waitingPoint_, dancingPoint_;  // that he holds
};

}  // namespace ladle::world
