/*
 * Grants rewards through the controller and clears them from the pending list, announcing each one
 * cleared. RecogniseReward enters a reward there, and Initialize applies those still listed from
 * before.
 */
#include "game/economy/rewards/reward_system.hpp"

#include "game/data/persistent_universe_state_data.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "game/world_core/interfaces/reward_controller.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

RewardSystem::RewardSystem(const PersistentUniverseStateData& universeState, IRewardController& controller,
                           SignalBus& signals)
    : universeState_(universeState), controller_(controller), signals_(signals) {}

void RewardSystem::Initialize() {
  // A copy, because ApplyReward has rewards removed from the pending list while this loop runs.
  auto pending = universeState_.pendingRewards;
  for (const Reward& reward : pending) ApplyReward(reward);
}

void RewardSystem::RecogniseReward(Reward& reward) {
  reward.id = controller_.AddReward(reward);
}

void RewardSystem::ApplyReward(const Reward& reward) {
  controller_.ApplyReward(reward);
  // A reward that is not pending has been granted by now, but there is nothing to remove or
  // announce.
  if (!universeState_.pendingRewards.Find(reward.id)) return;
  controller_.RemoveReward(reward);
  signals_.fire(universe::RewardConsumedEvent{reward});
}

Task<> RewardSystem::RewardSequence(RewardWrapper rewardWrapper) {
  if (rewardWrapper.RewardType == RewardType::Default) co_return;
  // The reward is granted one frame later at the earliest.
  co_await nextFrame();
  ApplyReward(rewardWrapper.Reward);
  if (rewardWrapper.RewardType == RewardType::LevelUpReward) controller_.SetLastClaimableLevel(0);
}

}  // namespace ladle::world
