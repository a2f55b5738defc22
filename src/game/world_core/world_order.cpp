/*
 * Works out the order of worlds and the player's progress along it, purely from the data passed
 * in.
 */
#include "game/world_core/world_order.hpp"

#include "game/data/mission_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"

namespace ladle::world {

bool IsEventWorld(const UniverseData& universe, const std::string& world) {
  return Find(universe.eventWorldData, world);
}

const WorldInfo* WorldAfter(const UniverseData& universe, const std::string& world) {
  // Set only by the world asked for, and left alone by event worlds, which are skipped before it.
  // In the list A, event, B the world after A is therefore B.
  bool isBehind = false;
  for (const WorldInfo& other : universe.allWorldIdentifiers) {
    if (IsEventWorld(universe, other.identifier)) continue;
    if (isBehind) return &other;
    isBehind = other.identifier == world;
  }
  return nullptr;
}

bool IsNextWorldEarned(const MissionData& missions, const PersistentStateData& state) {
  const int needed = missions.missionSystemSettings.unlockWorldMissionAmount;
  // A setting of zero or less means that the next world is never earned this way.
  return needed > 0 && int(state.persistentMissionData.completedMissions.Count()) >= needed;
}

bool IsOpened(const std::string& world, const PersistentStateData& state, const PersistentUniverseStateData& universe) {
  // Only the first unlocked world counts as open by itself. Those behind it need
  // worldOpenedBefore.
  return state.worldOpenedBefore || (!universe.unlockedWorlds.empty() && universe.unlockedWorlds.front() == world);
}

std::string WorldNameKey(const WorldInfo& world) {
  return "Universal Content Table/" + world.prettyName;
}

}  // namespace ladle::world
