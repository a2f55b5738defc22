/*
 * Pays rewards, either at once or through a sequence that waits for its turn among the canvases
 * and may show a level popup first. A reward goes from recognition in the accessor, through the
 * queue, to ApplyReward, which credits it by the controller, takes it off the pending ones and
 * announces that on the signal bus. Whether it was pending is noted before queueing and asked
 * again before paying, because the wait between the two can be long.
 */
#include "game/screens/rewards/reward_system.hpp"

#include "foundation/logging/logger.hpp"
#include "foundation/tasks/async_task_queue.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/controllers/reward_controller.hpp"
#include "game/world_core/reward_accessor.hpp"
#include "kernel/console.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

RewardSystem::RewardSystem(IRewardController& controller, SignalBus& signals, RewardAccessor& rewards,
                           IUICanvasManager& canvases, const CanvasUIsAccessor& screens,
                           const ITutorialManager* tutorials, const universe::IWorldManager& world,
                           zeph::IZephLogger& logger)
    : controller_(controller),
      signals_(signals),
      rewards_(rewards),
      canvases_(canvases),
      screens_(screens),
      tutorials_(tutorials),
      world_(world),
      logger_(logger) {}

void RewardSystem::Initialize() {
  // Recognition hands over the level but not the type, so a level above 0 is what marks a level's
  // reward here. A tutorial's, given with level 0, is paid without a sequence.
  for (const PersistentPendingRewardData& reward : rewards_.RewardsToPayHere())
    if (reward.level > 0)
      RewardSequence({reward, RewardType::LevelUpReward, reward.level}).forget();
    else
      ApplyReward(reward);
}

void RewardSystem::RecogniseReward(Reward& reward) {
  rewards_.RecogniseReward(reward);
}

void RewardSystem::ApplyReward(const Reward& reward) {
  controller_.ApplyReward(reward);
  // A reward that was not recognised is credited all the same, but neither consumed nor announced.
  if (!rewards_.RewardIsRecognized(reward)) return;
  rewards_.ConsumeReward(reward);
  signals_.fire(universe::RewardConsumedEvent{reward});
}

// Sequences

Task<> RewardSystem::RecognizedRewardSequence(RewardWrapper rewardWrapper) {
  // This is no coroutine, so the reward is pending as soon as the call is made, and RewardSequence
  // then finds it recognised.
  rewards_.RecogniseReward(rewardWrapper.Reward, rewardWrapper.Level);
  return RewardSequence(std::move(rewardWrapper));
}

Task<> RewardSystem::RewardSequence(RewardWrapper rewardWrapper) {
  // Must be asked before the wait: afterwards a missing entry could mean either never recognised
  // or already paid.
  bool isPending = rewards_.RewardIsRecognized(rewardWrapper.Reward);
  zeph::AsyncTaskQueue::QueueTask sequence = [this, rewardWrapper, isPending](CancelToken token) {
    return ActualRewardSequence(token, rewardWrapper, isPending);
  };
  co_await canvases_.AsyncTaskQueue().Enqueue(std::move(sequence));
}

Task<> RewardSystem::ActualRewardSequence(CancelToken token, RewardWrapper rewardWrapper, bool wasPending) {
  if (rewardWrapper.RewardType == RewardType::Default) co_return;
  if (rewardWrapper.RewardType == RewardType::LevelUpReward) co_await ShowLevelReward(token, rewardWrapper);
  // Waits on running_ and not on the token of the queue, so Dispose ends the sequence before the
  // payment. RewardUI subscribes to the consumed event only as it opens, hence the payment comes
  // after the request.
  co_await nextFrame(running_.token());
  // Of a world whose event is over, another one may have paid it meanwhile.
  if (!wasPending || rewards_.RewardIsRecognized(rewardWrapper.Reward)) ApplyReward(rewardWrapper.Reward);
}

Task<> RewardSystem::ShowLevelReward(CancelToken token, RewardWrapper rewardWrapper) {
  co_await seconds(1, token);  // the star of the head-up display has its moment first
  auto isFree = [this] { return IsPlayerFree(canvases_, tutorials_, world_); };
  // The screen before it has to leave, and a second tap to pass.
  if (!isFree()) co_await WaitForFreeMoment(*this, isFree, 0.6, running_.token());
  try {
    canvases_.RequestCanvas(screens_.LevelUpRewardUIIdentifier(), rewardWrapper);
  } catch (const std::exception&) {
    logger_.E("Error while waiting for other popups, RewardSystem: ActualRewardSequence{0}",
              {console::describe(std::current_exception())});
    // Thrown on so that ActualRewardSequence ends before ApplyReward. A recognised reward then
    // stays pending and is found by a later Initialize.
    throw;
  }
}

void RewardSystem::CountPauses(int change) {
  int& pauses = canvases_.DisableRequestCounter();
  // The count can't fall below 0, so an EnableSequences without its pause doesn't use up the next
  // one: 0 - 1 gives 0, and a pause then gives 1.
  pauses = std::max(pauses + change, 0);
  canvases_.UpdateState();
}

}  // namespace ladle::world
