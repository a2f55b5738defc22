#pragma once
#include "foundation/forward.hpp"
#include "game/agents/behaviour.hpp"
#include "game/service_sim/forward.hpp"

namespace ladle::world {

/// The visit of an ordinary party, from the street through the line and the table back into the pool. It begins anew
/// whenever the party is reborn.
class CustomerBehaviour final : public BaseBehaviour {
 public:
  CustomerBehaviour(Customer& customer, zeph::IZephLogger& logger);

  InterruptibleType GetInterruptibleType() const override { return InterruptibleType::NotInterruptible; }
  BehaviourType GetBehaviourType() const override { return BehaviourType::Customer; }

 private:
  void OnStart() override { InitializeAsync().forget(); }
  Task<> InitializeAsync();
  Task<> Visit();
  Task<> ApproachLine();
  Task<> StandInLine();
  Task<> Dine(float orderTime);
  Task<> Leave();
  void GoToNextQueuePosition(Ref<Object> point);
  Task<> Pass(Ref<Object> point) { return MoveTo(point, {.continueBeforeReach = true}); }

  Ref<Customer> customer_;
  zeph::IZephLogger& logger_;
  Subscriptions listening_;
};

}  // namespace ladle::world
