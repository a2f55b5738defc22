#include "game/world_core/reward_accessor.hpp"

#include <stdexcept>

#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/world_core/interfaces/controllers/reward_controller.hpp"

namespace ladle::world {

RewardAccessor::RewardAccessor(const EconomicData& economicData, const PersistentStateData& state,
                               const PersistentUniverseStateData& universeState, IRewardController& controller,
                               const Clock& clock)
    : economicData_(economicData),
      state_(state),
      universeState_(universeState),
      controller_(controller),
      clock_(clock) {}

// By the content

const std::vector<Reward>& RewardAccessor::LevelUpReward() const {
  return economicData_.rewards.levelRewards;
}
const std::vector<Reward>& RewardAccessor::StarLevelUpReward() const {
  return economicData_.rewards.starRewards;
}
const std::vector<IdentifiedReward>& RewardAccessor::TutorialRewards() const {
  return economicData_.rewards.tutorialRewards;
}
bool RewardAccessor::RewardExistsForTutorial(const std::string& tutorialIdentifier) const {
  return Find(TutorialRewards(), tutorialIdentifier);
}
const Reward& RewardAccessor::GetRewardForTutorial(const std::string& tutorialIdentifier) const {
  if (auto* found = Find(TutorialRewards(), tutorialIdentifier)) return found->reward;
  throw std::out_of_range("No reward for the tutorial " + tutorialIdentifier);
}

// Pending

const Records<Reward>& RewardAccessor::PendingRewards() const {
  return universeState_.pendingRewards;
}
Reward RewardAccessor::GetPendingReward(int id) const {
  if (auto found = PendingRewards().Find(id)) return *found;
  return Reward().Regenerate(clock_);
}
void RewardAccessor::RecogniseReward(Reward& reward) {
  reward.id = controller_.AddReward(reward);
}
void RewardAccessor::ConsumeReward(const Reward& reward) {
  controller_.RemoveReward(reward);
}
void RewardAccessor::ConsumeReward(int id) {
  controller_.RemoveReward(id);
}

int RewardAccessor::LastClaimableLevel() const {
  return state_.lastClaimableLevel;
}
void RewardAccessor::SetLastClaimableLevel(int level) {
  controller_.SetLastClaimableLevel(level);
}

}  // namespace ladle::world
