#include "game/economy/unlocks/world_unlock_controller.hpp"

#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/exceptions.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "game/world_core/world_order.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

WorldUnlockController::WorldUnlockController(const UniverseData& universeData, const MissionData& missionData,
                                             PersistentStateData& state, PersistentUniverseStateData& universeState,
                                             const universe::IWorldManager& world, SignalBus& signals)
    : universeData_(universeData),
      missionData_(missionData),
      state_(state),
      universeState_(universeState),
      world_(world),
      signals_(signals) {}

void WorldUnlockController::WorldOpenedForFirstTime() {
  state_.worldOpenedBefore = true;
}
bool WorldUnlockController::IsWorldOpenedForFirstTime() const {
  return state_.worldOpenedBefore;
}

bool WorldUnlockController::ConditionForNextWorldFulfilled() const {
  return IsNextWorldEarned(missionData_, state_);
}

int WorldUnlockController::GetIndexOfWorld(const std::string& identifier) const {
  auto& worlds = universeData_.allWorldIdentifiers;
  if (auto* found = Find(worlds, identifier)) return int(found - worlds.data());
  throw ControllerException(*this, "Invalid world identifier '" + identifier + "'");
}

void WorldUnlockController::UnlockNextWorld() {
  if (!ConditionForNextWorldFulfilled())
    throw ControllerException(*this, "Attempted to unlock next world however condition is not fulfilled.");
  const std::string& current = world_.WorldIdentifier();
  const WorldInfo* next = WorldAfter(universeData_, current);
  if (!next)
    throw ControllerException(
        *this, "Attempted to unlock the next world of '" + current + "' but next world doesn't exist in UniverseData.");
  Unlock(GetIndexOfWorld(next->identifier));
}

void WorldUnlockController::UnlockSpesificWorldForDebug(const std::string& id) {
  Unlock(GetIndexOfWorld(id));
}

void WorldUnlockController::Unlock(int index) {
  const std::string& identifier = universeData_.allWorldIdentifiers[std::size_t(index)].identifier;
  universeState_.unlockedWorlds.push_back(identifier);
  signals_.fire(WorldUnlockedEvent{identifier});
}

}  // namespace ladle::world
