#include "game/world_core/reward_controller.hpp"

#include "foundation/logging/logger.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "game/world_core/interfaces/currency_controller.hpp"
#include "kernel/clock.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

constexpr double patience = 1;  // seconds in which a free number must turn up

RewardController::RewardController(PersistentStateData& state, PersistentUniverseStateData& universeState,
                                   ICurrencyController& currencies, SignalBus& signals, const Clock& clock,
                                   zeph::IZephLogger& logger)
    : state_(state),
      universeState_(universeState),
      currencies_(currencies),
      signals_(signals),
      clock_(clock),
      logger_(logger) {}

void RewardController::AddReward(Reward reward) {
  auto& pending = universeState_.pendingRewards;
  if (!pending.Find(reward.id)) {
    pending.Add(std::move(reward));
    return;
  }
  logger_.I("RewardController: Attempted to add a reward with identical id {0}. Regenerating this reward with timeout",
            {reward.id});
  AddRenumbered(std::move(reward)).forget();
}

Task<> RewardController::AddRenumbered(Reward reward) {
  double end = clock_.unscaledTime() + patience;
  while (universeState_.pendingRewards.Find(reward.id)) {
    co_await nextFrame();
    reward.Regenerate(clock_);
    if (clock_.unscaledTime() >= end) co_return;
  }
  AddReward(std::move(reward));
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
