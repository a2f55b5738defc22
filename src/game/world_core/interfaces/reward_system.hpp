#pragma once
#include "game/data/values/reward.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline systems {

/// What a reward is for.
enum class RewardType { LevelUpReward, StarReward, TutorialReward, MissionReward, Default };
ENUM(RewardType, LevelUpReward, StarReward, TutorialReward, MissionReward, Default)

struct RewardWrapper {
  ladle::Reward Reward;
  world::RewardType RewardType = world::RewardType::Default;
  int Level = 0;  // for LevelUpReward
};

/// Gives the player his rewards.
class IRewardSystem {
 public:
  virtual ~IRewardSystem() = default;
  /// Writes it down, so that the player gets it at the next start if nothing comes of it now. Where its number is
  /// taken, it is given another one.
  virtual void RecogniseReward(Reward& reward) = 0;
  /// Pays it now.
  virtual void ApplyReward(const Reward& reward) = 0;
  /// Shows it when its turn comes, and pays it then. Only a level's reward has a popup.
  virtual Task<> RewardSequence(RewardWrapper rewardWrapper) = 0;
  /// Both, which is the usual way: the reward outlives a game that is closed before its turn.
  virtual Task<> RecognizedRewardSequence(RewardWrapper rewardWrapper) = 0;
  /// No further sequence begins until each pause has been taken back.
  virtual void PauseSequences() = 0;
  virtual void EnableSequences() = 0;
};

}  // namespace ladle::world::inline systems
