/*
 * Answers from the saved state what is unlocked, and gathers the saved unlock timers. The first
 * accessor looks things up at each call through a reference, so its answers follow later changes
 * and the state must outlive it. The second copies the timers of two states into one list of
 * events.
 */
#include "economy/unlocks/unlock_accessor.hpp"

#include "data/persistent_state_data.hpp"
#include "data/persistent_universe_state_data.hpp"
#include "world_core/interfaces/persistent_timeline.hpp"

namespace ladle::world {

// Shared by the lookups by identifier: a record that is not found counts as locked, and is tested
// before its flag is read.
template <class Record>
static bool isUnlocked(const Records<Record>& records, const std::string& identifier) {
  auto record = records.Find(identifier);
  return record && record->isUnlocked;
}

UnlockAccessor::UnlockAccessor(const PersistentStateData& state) : state_(state) {}

bool UnlockAccessor::IsProductLineUnlocked(const std::string& identifier) const {
  return isUnlocked(state_.persistentProductLineData, identifier);
}
bool UnlockAccessor::IsProductUnlocked(const std::string& identifier) const {
  return isUnlocked(state_.persistentProductData, identifier);
}
bool UnlockAccessor::IsRecipeUnlocked(const std::string& identifier) const {
  return isUnlocked(state_.persistentRecipeData, identifier);
}
bool UnlockAccessor::IsTableUnlocked(int tableId) const {
  auto& tables = state_.persistentTablesData.isUnlocked;
  // The sign is tested before the cast, which would turn -1 into a huge index. With three tables,
  // 2 is the last id that is looked up, and 3 is simply locked.
  return tableId >= 0 && std::size_t(tableId) < tables.size() && tables[std::size_t(tableId)];
}
bool UnlockAccessor::IsVIPBoostUnlocked() const {
  return state_.persistentVIPBoostData.isUnlocked;
}

UnlockTimerAccessor::UnlockTimerAccessor(const PersistentStateData& state,
                                         const PersistentUniverseStateData& universeState)
    : state_(state), universeState_(universeState) {}

std::vector<EventInfo> UnlockTimerAccessor::GetSavedTimers() const {
  std::vector<EventInfo> all;
  // In the joined list, the flag alone tells which of the two states a timer came from.
  auto add = [&all](const std::vector<UnlockTimeData>& timers, bool isUniversal) {
    for (auto& timer : timers) {
      all.push_back({.RequestTime = timer.startTime.DateTime(),
                     .InvocationTime = timer.completionTime.DateTime(),
                     .Identifier = timer.identifier,
                     .ProgressionID = timer.progressionID,
                     .EventName = timer.eventName,
                     .IsUniversal = isUniversal});
    }
  };
  add(state_.persistentUnlockTimeData, false);
  add(universeState_.persistentUnlockTimeData, true);
  return all;
}

}  // namespace ladle::world
