#pragma once

#include "game/data/forward.hpp"
#include "kernel/clock.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle::world::inline controllers {

/// Counts the advertisements that were watched for a reward today. The player's midnight begins anew, also while he
/// plays.
class RestaurantAdsController final : public Lifetime, public IInitializable, public IDisposable {
 public:
  INJECTED(RestaurantAdsController, (PersistentUniverseStateData & universeState, zeph::IAdDataGetter& advertisements,
                                     const Clock& clock, SignalBus& signals));
  void Initialize() override;
  void Dispose() override { counting_.cancel(); }

  int GetWatchedRewardedAdCount() const;
  void IncrementCount();

 private:
  Task<> Count(CancelToken token);
  void LookAtTheClock();
  bool IsOfToday() const;

  PersistentUniverseStateData& state_;
  zeph::IAdDataGetter& advertisements_;
  const Clock& clock_;
  SignalBus& signals_;
  Subscription listening_;
  CancelSource counting_;
};

}  // namespace ladle::world::inline controllers
