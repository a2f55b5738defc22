/*
 * Works out how one restaurant stands at a given moment from its save and data blocks alone. Of()
 * gives up when a block that it checks first is absent, and then fills the standing from the small
 * functions above it. Moments in the save go through MomentOf(), so a missing or unreadable one
 * leads to a fallback and not to an exception.
 */
#include "game/world_map/world_standing.hpp"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/absence.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/world_core/world_order.hpp"

namespace ladle::world {

/// None for one that was never set, or is no date: the save has not been mended.
static std::optional<Utc> MomentOf(const TimeStamp& stamp) {
  try {
    if (stamp.DateTime() != TimeStamp().DateTime()) return stamp.DateTime();
  } catch (const std::invalid_argument&) {
  }
  return std::nullopt;
}

static float CustomerRate(const EconomicData& economy, const PersistentStateData& state) {
  const auto& spawns = economy.customers.spawnPerMinByLevel;
  if (spawns.empty()) return 0;
  // The coefficient comes from the nearest entry, without blending: among 20, 50 and 80, a
  // satisfaction of 60 takes that of 50. Of two equally near the first one met wins. With no entry
  // closer than 999 the rate is 0.
  float nearest = 999, coefficient = 0;
  for (auto& [satisfaction, speed] : economy.customerSatisfactionData.customerSpawnSpeedCoefficients) {
    const float distance = std::abs(satisfaction - state.persistentCustomerSatisfactionData.satisfaction);
    if (distance >= nearest) continue;
    nearest = distance;
    coefficient = speed;
  }
  // Levels count from 1 and the list from 0. Levels outside the list take its nearest end: with 5
  // entries, level 9 reads index 4.
  return coefficient * float(spawns[std::size_t(std::clamp(state.level - 1, 0, int(spawns.size()) - 1))]);
}

static std::vector<UnlockType> ReadyUnlockables(const PersistentStateData& state, Utc now) {
  using enum UnlockType;
  std::vector<UnlockType> kinds;
  auto count = [&](const std::string& key) {
    // The end of the key tells the kind, and each match adds an entry, so two tables that are
    // ready give Table twice.
    for (UnlockType kind : {Table, Waiter, VIPTable, Chef})
      if (key.ends_with(UnlockableEventKeyGenerator::Generate(kind, ""))) kinds.push_back(kind);
  };
  // A timer without a readable end is passed over, not taken as run out.
  for (const UnlockTimeData& timer : state.persistentUnlockTimeData)
    if (auto end = MomentOf(timer.completionTime); end && *end <= now) count(timer.identifier);
  for (const std::string& key : state.readyToUnlockHashedIdentifiers) count(key);
  return kinds;
}

std::optional<WorldStanding> WorldStanding::Of(const std::string& world, const universe::DataForWorld& data,
                                               int managerHours, Utc now) {
  if (!data.StateData || !data.EconomicData || !data.VisualData) return std::nullopt;
  const PersistentStateData& state = *data.StateData;
  WorldStanding standing;
  standing.wasOpened = IsOpened(world, state, *data.UniverseStateData);
  standing.isFinished = data.MissionData && IsNextWorldEarned(*data.MissionData, state);
  standing.servedCustomers = state.customerServedCount.Amount().GetReadableName();
  standing.customerRate = CustomerRate(*data.EconomicData, state);
  // A logout that is unreadable or lies after `now` counts as `now`, so HoursAway() is not
  // negative for that same moment.
  standing.lastLogout = std::min(MomentOf(state.stateTimeStamp).value_or(now), now);
  standing.unlockables = ReadyUnlockables(state, now);

  auto* timer = Find(data.UniverseStateData->persistentUnlockTimeData, OfflineEarningAccessor::ManagerTimerOf(world));
  // An unreadable end becomes `now`, and since the next line asks for a strictly later end, there
  // is then no manager.
  if (timer) standing.managerEndTime = MomentOf(timer->completionTime).value_or(now);
  standing.hasManager = timer && now < standing.managerEndTime;
  standing.managerIconAddress = data.VisualData->managerIconAddress;
  standing.maxHours = OfflineEarningAccessor::MaximumHoursOf(*data.EconomicData, state);
  if (timer) {  // she may have left before she could bring all of her hours
    const float managed = HoursBetween(standing.lastLogout, standing.managerEndTime);
    // With a plain limit of 2 hours, `managerHours` of 8 and a manager who stays 5 hours past the
    // logout, min gives 5 and max keeps 5. If she stays only 1 hour, the limit remains 2.
    standing.maxHours = std::max(standing.maxHours, std::min(float(managerHours), managed));
  }
  return standing;
}

float WorldStanding::HoursAway(Utc now) const {
  return std::chrono::duration<float, std::chrono::hours::period>(now - lastLogout).count();
}

}  // namespace ladle::world
