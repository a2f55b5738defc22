#pragma once
#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/controllers/world_unlock_controller.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

class WorldUnlockController final : public IWorldUnlockController {
 public:
  INJECTED(WorldUnlockController,
           (const UniverseData& universeData, const MissionData& missionData, PersistentStateData& state,
            PersistentUniverseStateData& universeState, const universe::IWorldManager& world, SignalBus& signals));

  void UnlockNextWorld() override;
  void WorldOpenedForFirstTime() override;
  bool IsWorldOpenedForFirstTime() const override;
  bool ConditionForNextWorldFulfilled() const override;
  int GetIndexOfWorld(const std::string& identifier) const override;
  void UnlockSpesificWorldForDebug(const std::string& id) override;

 private:
  void Unlock(int index);

  const UniverseData& universeData_;
  const MissionData& missionData_;
  PersistentStateData& state_;
  PersistentUniverseStateData& universeState_;
  const universe::IWorldManager& world_;
  SignalBus& signals_;
};

}  // namespace ladle::world::inline controllers
