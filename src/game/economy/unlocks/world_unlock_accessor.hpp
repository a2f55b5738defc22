#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/universe_manager.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline accessors {

/// The worlds in their order, which of them the player may enter, and the way there. What needs the current world's
/// place among them throws ControllerException when it has none.
class WorldUnlockAccessor final {
 public:
  INJECTED(WorldUnlockAccessor, (SignalBus & signals, IWorldUnlockController& controller,
                                 const PersistentUniverseStateData& universeState, const UniverseData& universeData,
                                 const universe::IWorldManager& world, universe::IUniverseManager* universe));

  // All worlds
  const std::vector<WorldInfo>& GetAllWorlds() const;
  const std::string& FirstWorld() const;
  bool HasWorld(const std::string& worldId) const { return GetWorldInfo(worldId); }
  int GetIndexOfWorld(const std::string& identifier) const;
  /// None for a world that is not there.
  const WorldInfo* GetWorldInfo(const std::string& identifier) const;
  /// Such a world is never the next one, and has none.
  bool IsEventWorld(const std::string& identifier) const;

  // This one and the next
  const std::string& CurrentWorld() const;
  int GetIndexOfCurrentWorld() const { return GetIndexOfWorld(CurrentWorld()); }
  const WorldInfo& GetCurrentWorldInfo() const;
  bool NextWorldExists() const;
  /// Throws AccessorException in the last world.
  const WorldInfo& GetNextWorld() const;

  // Unlocking
  const std::vector<std::string>& GetUnlockedWorlds() const;
  bool IsWorldUnlocked(const std::string& identifier) const;
  bool IsNextWorldUnlocked() const;
  bool ConditionForNextWorldFulfilled() const;
  /// If there is one, it is still locked, and the player has earned it.
  void UnlockNextWorld();
  void UnlockSpesificWorldForDebug(const std::string& id);

  /// The player has been welcomed to this world.
  bool IsWorldUnlockedBefore() const;
  void WorldOpenedForTheFirstTime();

  /// Returns at once; the switch ends this world later.
  void SwitchToNextWorld();
  /// Whoever of this world sees the task end is still here: the switch has failed, and the player has been told. So the
  /// world keeps its sound until it is unloaded.
  Task<> SwitchToWorld(const std::string& worldIdentifier);

 private:
  SignalBus& signals_;
  IWorldUnlockController& controller_;
  const PersistentUniverseStateData& universeState_;
  const UniverseData& universeData_;
  const universe::IWorldManager& world_;
  universe::IUniverseManager* universe_;  // none where a world stands alone
};

}  // namespace ladle::world::inline accessors
