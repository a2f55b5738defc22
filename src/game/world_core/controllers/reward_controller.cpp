#include "game/world_core/controllers/reward_controller.hpp"

#include "foundation/logging/logger.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "game/world_core/interfaces/controllers/currency_controller.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/clock.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

RewardController::RewardController(PersistentStateData& state, PersistentUniverseStateData& universeState,
                                   ICurrencyController& currencies, const universe::IWorldManager& world,
                                   SignalBus& signals, const Clock& clock, zeph::IZephLogger& logger)
    : state_(state),
      universeState_(universeState),
      currencies_(currencies),
      world_(world),
      signals_(signals),
      clock_(clock),
      logger_(logger) {}

int RewardController::AddReward(Reward reward, int level) {
  auto& pending = universeState_.pendingRewards;
  if (pending.Find(reward.id)) {
    logger_.I("RewardController: Attempted to add a reward with identical id {0}. Regenerating this reward",
              {reward.id});
    reward.Regenerate(clock_);
    while (pending.Find(reward.id)) reward.id = int(unsigned(reward.id) + 1);
  }
  return pending.Add({std::move(reward), world_.WorldIdentifier(), level}).id;
}

void RewardController::RemoveReward(const Reward& reward) {
  RemoveReward(reward.id);
}
void RewardController::RemoveReward(int rewardId) {
  auto& pending = universeState_.pendingRewards;
  if (auto found = pending.Find(rewardId))
    pending.Remove(*found);
  else
    logger_.W("Attempted to remove a reward ({0}) that wasn't registered.", {rewardId});
}

void RewardController::ApplyReward(const Reward& reward) {
  for (auto& value : reward.currencyReward) currencies_.ChangeCurrency(value.Abs());
  signals_.fire(universe::RewardAppliedEvent{reward});
}

void RewardController::SetLastClaimableLevel(int level) {
  state_.lastClaimableLevel = level;
}

}  // namespace ladle::world
