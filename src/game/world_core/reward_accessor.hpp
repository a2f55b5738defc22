#pragma once
#include <string>
#include <vector>

#include "game/data/forward.hpp"
#include "game/data/values/reward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::inline data {
struct PersistentPendingRewardData;
}

namespace ladle::world::inline accessors {

/// What there is to win, and what the player has won but not been shown yet: that stays pending across worlds and
/// restarts until it is consumed.
class RewardAccessor final {
 public:
  INJECTED(RewardAccessor, (const EconomicData& economicData, const PersistentStateData& state,
                            const PersistentUniverseStateData& universeState, IRewardController& controller,
                            const universe::IWorldManager& world, const Clock& clock));

  // By the content, in its order
  const std::vector<Reward>& LevelUpReward() const;
  const std::vector<Reward>& StarLevelUpReward() const;
  const std::vector<IdentifiedReward>& TutorialRewards() const;
  bool RewardExistsForTutorial(const std::string& tutorialIdentifier) const;
  /// Throws std::out_of_range when there is none.
  const Reward& GetRewardForTutorial(const std::string& tutorialIdentifier) const;

  // Pending ones, the oldest first
  const Records<PersistentPendingRewardData>& PendingRewards() const;
  /// Those that this world is to pay. Once a reward's event is over for good, only its shared currencies are left of
  /// it.
  std::vector<PersistentPendingRewardData> RewardsToPayHere() const;
  int RewardCount() const;
  /// An empty one with a number of its own when there is none.
  Reward GetPendingReward(int id) const;
  bool RewardIsRecognized(const Reward& reward) const { return RewardIsRecognized(reward.id); }
  bool RewardIsRecognized(int id) const;
  /// Where its number is taken, it is given another one.
  void RecogniseReward(Reward& reward, int level = 0);
  /// Takes it off the pending ones in the save, and pays nothing.
  void ConsumeReward(const Reward& reward);
  void ConsumeReward(int id);

  int LastClaimableLevel() const;
  void SetLastClaimableLevel(int level);

 private:
  const EconomicData& economicData_;
  const PersistentStateData& state_;
  const PersistentUniverseStateData& universeState_;
  IRewardController& controller_;
  const universe::IWorldManager& world_;
  const Clock& clock_;
};

}  // namespace ladle::world::inline accessors
