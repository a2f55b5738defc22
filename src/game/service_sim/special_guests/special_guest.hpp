#pragma once
#include "game/agents/behaviour.hpp"
#include "game/service_sim/guests/customer.hpp"

namespace ladle::world {

/// A party for the VIP table. There is one of each kind in a world, and it comes again with each of its boosts.
class SpecialGuest : public Customer {
 public:
  /// One person eats both dishes.
  virtual bool IsSolo() const = 0;
  /// His meal: the last food first, and the plates are turned between them.
  Task<> Taste(float eatingTime, Ref<Table> table, CancelToken token);
  bool IsTasting() const { return isTasting_; }

 protected:
  DESCRIBED(SpecialGuest);
  /// Side by side and on their feet, as before any visit.
  void StandReady();

 private:
  bool isTasting_ = false;
};

/// Stays its guest's behaviour for good; each visit runs inside it.
class SpecialGuestBehaviour : public BaseBehaviour {
 public:
  InterruptibleType GetInterruptibleType() const override { return InterruptibleType::NotInterruptible; }

 protected:
  // These end with OperationCancelled when the guest has gone with his world.
  Task<> WalkTo(Ref<Object> place, PlainMove move = {});
  /// Once the table is free, the guest walks there and is at its side.
  Task<> GoToTable(Ref<SpecialGuest> guest);
  /// From sitting down to the last bite.
  Task<> Dine(Ref<SpecialGuest> guest);
};

}  // namespace ladle::world
