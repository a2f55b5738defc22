/*
 * Turns signals about levels, tutorials and missions into rewards and into the opening of the next
 * world. Level and tutorial rewards are looked up in the accessor, copied with a new identity and
 * handed to the reward system, which does the paying. The world is unlocked first and its popup
 * follows when the player is free, so the unlock doesn't depend on the popup. Initialize must run
 * before the signals are fired, since it makes the subscriptions.
 */
#include "game/screens/rewards/reward_trigger_system.hpp"

#include "foundation/logging/logger.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/reward_accessor.hpp"
#include "kernel/console.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

RewardTriggerSystem::RewardTriggerSystem(WorldUnlockAccessor& worlds, SignalBus& signals, IRewardSystem& rewardSystem,
                                         RewardAccessor& rewards, IUICanvasManager& canvases,
                                         const CanvasUIsAccessor& screens, const ITutorialManager* tutorials,
                                         const Clock& clock, zeph::IZephLogger& logger)
    : worlds_(worlds),
      signals_(signals),
      rewardSystem_(rewardSystem),
      rewards_(rewards),
      canvases_(canvases),
      screens_(screens),
      tutorials_(tutorials),
      clock_(clock),
      logger_(logger) {}

void RewardTriggerSystem::Initialize() {
  listening_ +=
      signals_.on<LevelUpClaimEvent>([this](const LevelUpClaimEvent& event) { OnLevelUp(event.CurrentLevel); });
  listening_ += signals_.on<TutorialCompleteEvent>(
      [this](const TutorialCompleteEvent& event) { OnTutorialComplete(event.TutorialIdentifier); });
  if (!worlds_.NextWorldExists()) return;
  // If the condition is fulfilled already, the signal for it may have come in an earlier run, so
  // the unlock is made here instead of waiting for it.
  if (!worlds_.IsNextWorldUnlocked() && worlds_.ConditionForNextWorldFulfilled())
    OnLastMissionComplete();
  else
    listening_ += signals_.on<WorldUnlockMissionCompleted>([this] { OnLastMissionComplete(); });
}

void RewardTriggerSystem::Dispose() {
  listening_.clear();
  running_.cancel();
}

// Rewards

void RewardTriggerSystem::OnLevelUp(int level) {
  // From here on the pending reward stands for the claim. With both in the save, a restart would pay twice.
  if (rewards_.LastClaimableLevel() == level) rewards_.SetLastClaimableLevel(0);
  const std::vector<Reward>& table = rewards_.LevelUpReward();
  // The table begins with level 2: level 2 takes entry 0 and level 5 entry 3. Level 1 gives -1
  // and, like a level past the end of the table, brings nothing.
  int index = level - 2;
  if (0 <= index && index < int(table.size())) Give(table[std::size_t(index)], RewardType::LevelUpReward, level);
}

void RewardTriggerSystem::OnTutorialComplete(const std::string& tutorial) {
  if (rewards_.RewardExistsForTutorial(tutorial))
    Give(rewards_.GetRewardForTutorial(tutorial), RewardType::TutorialReward, 0);
}

void RewardTriggerSystem::Give(const Reward& reward, RewardType type, int level) {
  // The table's entry is const and serves again, so a copy is regenerated. The sequence is not
  // awaited; the reward is recognised before this call returns.
  rewardSystem_.RecognizedRewardSequence({Reward(reward).Regenerate(clock_), type, level}).forget();
}

// The next world

void RewardTriggerSystem::OnLastMissionComplete() {
  // The signal can also arrive when the world is open already, since Initialize subscribes in that
  // case too. Then there is neither a second unlock nor a popup.
  if (worlds_.IsNextWorldUnlocked())
    return logger_.W("RewardTriggerSystem Next world is already unlocked. You should see this only in last world!");
  worlds_.UnlockNextWorld();
  RequestNewWorldPopup().forget();
}

Task<> RewardTriggerSystem::RequestNewWorldPopup() {
  // The canvases may not be initialised yet when Initialize has led here. The token lets Dispose
  // end the wait.
  co_await when([this] { return canvases_.IsInitialized() && IsPlayerFree(canvases_, tutorials_); }, running_.token());
  try {
    canvases_.RequestCanvas(screens_.CongratzNewWorldPopupUIIdentifier());
  } catch (const std::exception&) {
    // Not thrown on: the world is unlocked by now, and only the popup is lost.
    logger_.E("Couldn't request CongratzNewWorldPopup{0}", {console::describe(std::current_exception())});
  }
}

}  // namespace ladle::world
