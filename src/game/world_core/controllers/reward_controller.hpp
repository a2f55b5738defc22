#pragma once
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/controllers/reward_controller.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

class RewardController final : public IRewardController {
 public:
  INJECTED(RewardController,
           (PersistentStateData & state, PersistentUniverseStateData& universeState, ICurrencyController& currencies,
            const universe::IWorldManager& world, SignalBus& signals, const Clock& clock, zeph::IZephLogger& logger));

  int AddReward(Reward reward, int level) override;
  void RemoveReward(const Reward& reward) override;
  void RemoveReward(int rewardId) override;
  void ApplyReward(const Reward& reward) override;
  void SetLastClaimableLevel(int level) override;

 private:
  PersistentStateData& state_;
  PersistentUniverseStateData& universeState_;
  ICurrencyController& currencies_;
  const universe::IWorldManager& world_;
  SignalBus& signals_;
  const Clock& clock_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::world::inline controllers
