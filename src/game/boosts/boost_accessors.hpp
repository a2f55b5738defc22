#pragma once
#include "game/data/forward.hpp"
#include "kernel/clock.hpp"
#include "kernel/injected.hpp"

namespace ladle::world::inline accessors {

/// How strong boosts are.
class BoostContextAccessor final {
 public:
  INJECTED(BoostContextAccessor, (const EconomicData& economicData));
  float CustomerSpawnCoeff() const;
  float BoostedCutterCoeff() const;

 private:
  const BoostsEconomicData& data_;
};

/// Guests pay double. It goes on while the game is closed.
class RevenueBoostAccessor final {
 public:
  INJECTED(RevenueBoostAccessor, (const PersistentUniverseStateData& universeState, const Clock& clock));

  bool IsActive() const { return GetInvocationTimeOfRevenueEvent() > clock_.utc(); }
  bool HasRevenueEventInData() const;
  /// The beginning of the year 1 when there is none.
  Utc GetInvocationTimeOfRevenueEvent() const;
  int RevenueCoeff() const { return 2; }

 private:
  const PersistentUniverseStateData& universeState_;
  const Clock& clock_;
};

}  // namespace ladle::world::inline accessors
