/*
 * Fires requests for guests from two tasks that run side by side. InitialSpawner sends the opening
 * group once the spawner has reported itself ready, and Spawner loops for as long as the system
 * lives. Both wait for isActive_ and stop through the token of over_. The pace comes from the
 * level and from the modifiers that the jukebox boost and the satisfaction system set.
 */
#include "game/economy/service/customer_spawn_loop_system.hpp"

#include <cmath>

#include "game/economy/boosts/boost_accessors.hpp"
#include "game/economy/service/customer_accessor.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

CustomerSpawnLoopSystem::CustomerSpawnLoopSystem(const CustomerAccessor& customers, const BoostContextAccessor& boosts,
                                                 RestaurantBoostOfferManager& boostOffers, SignalBus& signals)
    : customers_(customers), boosts_(boosts), boostOffers_(boostOffers), signals_(signals) {}

void CustomerSpawnLoopSystem::Initialize() {
  initialized_ = signals_.on<CustomerSpawnerInitializedEvent>([this] {
    // Ends its own subscription, so a second event does not bring another opening group.
    initialized_.end();
    InitialSpawner().forget();
  });
  boost_ = boostOffers_.RegisterToJukeboxBoost(*this, {BoostStateEnum::BoostActive, BoostStateEnum::BoostDeactivating});
  Spawner().forget();
}

void CustomerSpawnLoopSystem::Dispose() {
  // Nobody awaits the two tasks, so cancelling their token is how they are stopped here.
  over_.cancel();
  boost_.end();
  initialized_.end();
}

// Guests

Task<> CustomerSpawnLoopSystem::Spawner() {
  co_await seconds(0.5, over_.token());
  while (true) {
    co_await when([this] { return isActive_; }, over_.token());
    // The wait is reckoned once as it begins, so a new modifier does not shorten it. isActive_ is
    // not looked at again until the next round.
    co_await seconds(SecondsToNext(), over_.token());
    signals_.fire(CustomerSpawnRequestEvent());
  }
}

Task<> CustomerSpawnLoopSystem::InitialSpawner() {
  co_await when([this] { return isActive_; }, over_.token());
  for (int place = 0; place < 3; ++place) {
    // No wait before the first: the three requests go out at about 0, 0.2 and 0.4 seconds.
    if (place) co_await seconds(0.2, over_.token());
    signals_.fire(CustomerSpawnRequestEvent{place, -1, ""});
  }
}

double CustomerSpawnLoopSystem::SecondsToNext() const {
  float speed = 1;
  for (auto& [key, modifier] : spawnSpeedModifiers_) speed *= modifier;
  // The factors multiply, and a missing one counts as 1. At 12 guests per minute and a single
  // factor of 1.5 that is 60 / 18, rounded to milliseconds: 3.333 seconds.
  return std::round(double(60 / (speed * float(customers_.CurrentSpawnPerMin()))) * 1000) / 1000;
}

// Pace

void CustomerSpawnLoopSystem::ActivateOrUpdateSpawnSpeedModifier(CustomerSpawnSpeedModifier key, float modifier) {
  spawnSpeedModifiers_[key] = modifier;
}
void CustomerSpawnLoopSystem::DeactivateSpawnSpeedModifier(CustomerSpawnSpeedModifier key) {
  spawnSpeedModifiers_.erase(key);
}

// Initialize registers for the active and the deactivating state, so the second branch is where
// the boost's factor is taken away again.
void CustomerSpawnLoopSystem::StateStarted(BoostStateEnum state, const JukeboxBoostData&) {
  if (state == BoostStateEnum::BoostActive)
    ActivateOrUpdateSpawnSpeedModifier(CustomerSpawnSpeedModifier::JukeboxBoost, boosts_.CustomerSpawnCoeff());
  else
    DeactivateSpawnSpeedModifier(CustomerSpawnSpeedModifier::JukeboxBoost);
}

}  // namespace ladle::world
