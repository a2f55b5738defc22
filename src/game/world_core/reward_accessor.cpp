#include "game/world_core/reward_accessor.hpp"

#include <stdexcept>

#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/world_core/interfaces/controllers/reward_controller.hpp"
#include "game/world_core/interfaces/world_manager.hpp"

namespace ladle::world {

RewardAccessor::RewardAccessor(const EconomicData& economicData, const PersistentStateData& state,
                               const PersistentUniverseStateData& universeState, IRewardController& controller,
                               const universe::IWorldManager& world, const Clock& clock)
    : economicData_(economicData),
      state_(state),
      universeState_(universeState),
      controller_(controller),
      world_(world),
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

const Records<PersistentPendingRewardData>& RewardAccessor::PendingRewards() const {
  return universeState_.pendingRewards;
}

std::vector<PersistentPendingRewardData> RewardAccessor::RewardsToPayHere() const {
  std::vector<PersistentPendingRewardData> all;
  for (PersistentPendingRewardData reward : PendingRewards()) {
    if (!reward.worldIdentifier.empty() && reward.worldIdentifier != world_.WorldIdentifier()) {
      auto event = universeState_.persistentEventWorldData.Find(reward.worldIdentifier);
      if (!event || event->state == EventWorldState::Active) continue;  // he can still go there
      auto& values = reward.currencyReward;
      for (std::size_t i = values.size(); i-- > 0;)
        if (!universeState_.persistentCurrencyData.Find(values[i].Identifier())) values.Remove(values[i]);
      reward.level = 0;
    }
    all.push_back(std::move(reward));
  }
  return all;
}
int RewardAccessor::RewardCount() const {
  return int(PendingRewards().size());
}
bool RewardAccessor::RewardIsRecognized(int id) const {
  return PendingRewards().Find(id) != nullptr;
}
Reward RewardAccessor::GetPendingReward(int id) const {
  if (auto found = PendingRewards().Find(id)) return *found;
  return Reward().Regenerate(clock_);
}
void RewardAccessor::RecogniseReward(Reward& reward, int level) {
  reward.id = controller_.AddReward(reward, level);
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
