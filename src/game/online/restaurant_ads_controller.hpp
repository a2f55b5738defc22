#pragma once

#include "game/data/forward.hpp"
#include "kernel/clock.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle::world::inline controllers {

/// Counts the advertisements that were watched for a reward today. A new day counts from the next load of a world.
class RestaurantAdsController final {
 public:
  INJECTED(RestaurantAdsController, (PersistentUniverseStateData & universeState, zeph::IAdDataGetter& advertisements,
                                     const Clock& clock, SignalBus& signals));
  int GetWatchedRewardedAdCount() const;
  void IncrementCount();

 private:
  bool WasToday(Utc moment) const;

  PersistentUniverseStateData& state_;
  const Clock& clock_;
  SignalBus& signals_;
  Subscription listening_;
};

}  // namespace ladle::world::inline controllers
