#pragma once
#include <map>

#include "game/economy/boosts/restaurant_boost_offer_manager.hpp"
#include "game/economy/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

inline namespace accessors {
class BoostContextAccessor;
}  // namespace accessors

inline namespace systems {

/// What makes guests come sooner or later, each by its own factor.
enum class CustomerSpawnSpeedModifier { JukeboxBoost, CustomerSatisfaction };

/// Sends for guests: three to begin with, then one after the other at the pace of the restaurant's level.
class CustomerSpawnLoopSystem final : public IInitializable,
                                      public IDisposable,
                                      public IJukeboxBoostOfferListener,
                                      public Lifetime {
 public:
  INJECTED(CustomerSpawnLoopSystem, (const CustomerAccessor& customers, const BoostContextAccessor& boosts,
                                     RestaurantBoostOfferManager& boostOffers, SignalBus& signals));

  void Initialize() override;
  void Dispose() override;

  /// Nobody comes before this is called with true.
  void SetSpawnerState(bool active) { isActive_ = active; }

  // From the next guest on
  void ActivateOrUpdateSpawnSpeedModifier(CustomerSpawnSpeedModifier key, float modifier);
  void DeactivateSpawnSpeedModifier(CustomerSpawnSpeedModifier key);

  void StateStarted(BoostStateEnum state, const JukeboxBoostData& boostData) override;

 private:
  Task<> Spawner();
  Task<> InitialSpawner();
  double SecondsToNext() const;

  const CustomerAccessor& customers_;
  const BoostContextAccessor& boosts_;
  RestaurantBoostOfferManager& boostOffers_;
  SignalBus& signals_;
  std::map<CustomerSpawnSpeedModifier, float> spawnSpeedModifiers_;
  bool isActive_ = false;
  CancelSource over_;
  Subscription boost_, initialized_;
};

}  // namespace systems

}  // namespace ladle::world
