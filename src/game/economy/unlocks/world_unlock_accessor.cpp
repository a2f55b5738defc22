#include "game/economy/unlocks/world_unlock_accessor.hpp"

#include <algorithm>

#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "game/world_core/exceptions.hpp"
#include "game/world_core/interfaces/controllers/world_unlock_controller.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "game/world_core/world_order.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world {

WorldUnlockAccessor::WorldUnlockAccessor(SignalBus& signals, IWorldUnlockController& controller,
                                         const PersistentUniverseStateData& universeState,
                                         const UniverseData& universeData, const universe::IWorldManager& world,
                                         universe::IUniverseManager* universe)
    : signals_(signals),
      controller_(controller),
      universeState_(universeState),
      universeData_(universeData),
      world_(world),
      universe_(universe) {}

// All worlds

const std::vector<WorldInfo>& WorldUnlockAccessor::GetAllWorlds() const {
  return universeData_.allWorldIdentifiers;
}
const std::string& WorldUnlockAccessor::FirstWorld() const {
  return GetAllWorlds().at(0).identifier;
}
int WorldUnlockAccessor::GetIndexOfWorld(const std::string& identifier) const {
  return controller_.GetIndexOfWorld(identifier);
}
const WorldInfo* WorldUnlockAccessor::GetWorldInfo(const std::string& identifier) const {
  return Find(GetAllWorlds(), identifier);
}
bool WorldUnlockAccessor::IsEventWorld(const std::string& identifier) const {
  return world::IsEventWorld(universeData_, identifier);
}

// This one and the next

const std::string& WorldUnlockAccessor::CurrentWorld() const {
  return world_.WorldIdentifier();
}
const WorldInfo& WorldUnlockAccessor::GetCurrentWorldInfo() const {
  return GetAllWorlds()[std::size_t(GetIndexOfCurrentWorld())];
}
bool WorldUnlockAccessor::NextWorldExists() const {
  return WorldAfter(universeData_, CurrentWorld());
}

const WorldInfo& WorldUnlockAccessor::GetNextWorld() const {
  if (const WorldInfo* next = WorldAfter(universeData_, CurrentWorld())) return *next;
  int index = GetIndexOfCurrentWorld();
  throw AccessorException(
      *this, "Couldn't get next world for the current world '" + CurrentWorld() + "' at index " + toText(index));
}

// Unlocking

const std::vector<std::string>& WorldUnlockAccessor::GetUnlockedWorlds() const {
  return universeState_.unlockedWorlds;
}
bool WorldUnlockAccessor::IsWorldUnlocked(const std::string& identifier) const {
  return std::ranges::count(GetUnlockedWorlds(), identifier) > 0;
}
bool WorldUnlockAccessor::IsNextWorldUnlocked() const {
  return NextWorldExists() && IsWorldUnlocked(GetNextWorld().identifier);
}
bool WorldUnlockAccessor::ConditionForNextWorldFulfilled() const {
  return controller_.ConditionForNextWorldFulfilled();
}
void WorldUnlockAccessor::UnlockNextWorld() {
  if (NextWorldExists() && !IsNextWorldUnlocked() && ConditionForNextWorldFulfilled()) controller_.UnlockNextWorld();
}
void WorldUnlockAccessor::UnlockSpesificWorldForDebug(const std::string& id) {
  controller_.UnlockSpesificWorldForDebug(id);
}

bool WorldUnlockAccessor::IsWorldUnlockedBefore() const {
  return controller_.IsWorldOpenedForFirstTime();
}
void WorldUnlockAccessor::WorldOpenedForTheFirstTime() {
  controller_.WorldOpenedForFirstTime();
}

// Leaving

void WorldUnlockAccessor::SwitchToNextWorld() {
  const std::string& next = GetNextWorld().identifier;
  signals_.fire(universe::WorldSwitchRequested{next, universe_->GetActiveWorld().worldIdentifier});
  SwitchToWorld(next).forget();
}

Task<> WorldUnlockAccessor::SwitchToWorld(const std::string& worldIdentifier) {
  return universe_->SwitchWorld(worldIdentifier);
}

}  // namespace ladle::world
