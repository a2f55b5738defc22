/*
 * Gives read-only views of boost strengths in the economic data and of the saved revenue timer.
 * The accessors hold references, so each call sees the current data, and that data must outlive
 * them.
 */
#include "game/boosts/boost_accessors.hpp"

#include "game/data/economic_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"

namespace ladle::world {

static constexpr std::string_view revenueTimer = "REVENUE";

BoostContextAccessor::BoostContextAccessor(const EconomicData& economicData) : data_(economicData.boostsConfig) {}

float BoostContextAccessor::CustomerSpawnCoeff() const {
  return data_.jukeboxBoostedCustomerSpawnCoeff;
}
float BoostContextAccessor::BoostedCutterCoeff() const {
  return data_.boostedCutterCuttingSpeedCoeff;
}

RevenueBoostAccessor::RevenueBoostAccessor(const PersistentUniverseStateData& universeState, const Clock& clock)
    : universeState_(universeState), clock_(clock) {}

bool RevenueBoostAccessor::HasRevenueEventInData() const {
  // True for an expired timer too, as only its presence is checked.
  return Find(universeState_.persistentUnlockTimeData, revenueTimer);
}
Utc RevenueBoostAccessor::GetInvocationTimeOfRevenueEvent() const {
  auto* timer = Find(universeState_.persistentUnlockTimeData, revenueTimer);
  // Without a timer the default time lies in the past, so IsActive is false.
  return timer ? timer->completionTime.DateTime() : TimeStamp().DateTime();
}

}  // namespace ladle::world
