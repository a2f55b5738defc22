#include "game/events/pass/event_pass_system.hpp"

#include <algorithm>

#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/events/world/state/event_world_controllers.hpp"
#include "game/missions/mission_accessor.hpp"
#include "game/missions/mission_group_accessor.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "game/world_core/level_accessor.hpp"
#include "game/world_core/reward_accessor.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline systems {

void ZephEventPassSystemBase::OnListenedConditionChanged(int condition) {
  for (int threshold : Thresholds())
    if (threshold <= condition) OnThresholdSurpassed(threshold);
}

void QuorEventPassSystem::Initialize() {
  if (!passes_.IsCurrentEventWorld()) return;
  auto count = [this] { Count(); };
  listening_ += signals_.on<MissionSystemEnabled>(count);
  listening_ += signals_.on<MissionSkeletonLinked>(count);
  listening_ += signals_.on<MissionGoalReached>(count);
  listening_ += signals_.on<MissionSkeletonCompleted>(count);
  listening_ += signals_.on<WorldCompleteRewardClaimed>(count);
  QuorEventPassAccessor& pass = passes_.GetCurrent();
  listening_ += pass.RegisterToRewardClaimed([this](auto...) { world_.DataSaver().SaveDataToLocal().forget(); });
  listening_ += pass.RegisterToMissionClaim([this] { ClaimWhatWaits(); });
  Count();
}

void QuorEventPassSystem::Count() {
  const EventWorldState state = events_.Get(world_.WorldIdentifier()).State();
  if (state == EventWorldState::Active) OnListenedConditionChanged(missions_.CompletedMissionCount());
  if (state != EventWorldState::Idle) NoteWhatWaits();  // or it has all been paid
}

std::vector<int> QuorEventPassSystem::Thresholds() const {
  const QuorEventPassAccessor& pass = passes_.GetCurrent();
  std::vector<int> ahead = pass.Thresholds();
  std::erase_if(ahead, [&](int threshold) { return pass.IsThresholdSurpassed(threshold); });
  return ahead;
}

// What the player has yet to claim

MissionGroupAccessor* QuorEventPassSystem::ActiveGroup() const {
  const int active = groups_.GetActiveGroup();
  if (!missions_.MissionsEnabled() || !groups_.IsGroupIdValid(active)) return nullptr;
  MissionGroupAccessor& group = groups_.Get(active);
  return group.MissionGroupCurrentlyExists() ? &group : nullptr;
}

std::vector<std::shared_ptr<MissionAccessor>> QuorEventPassSystem::Waiting(const MissionGroupAccessor& group) const {
  std::vector<std::shared_ptr<MissionAccessor>> waiting;
  for (int slot = 0; slot < group.MissionCount(); ++slot) {
    if (!slots_.IsMissionValid(group.GroupId(), slot)) continue;
    auto mission = slots_.Get(group.GroupId(), slot);
    if (mission->IsGoalAchieved() && !mission->IsRewardClaimed()) waiting.push_back(std::move(mission));
  }
  return waiting;
}

void QuorEventPassSystem::NoteWhatWaits() {
  int reached = missions_.CompletedMissionCount(), stars = stars_.TotalPrestigePoints();
  std::vector<CurrencyValue> prizes;
  auto add = [&prizes](const Reward& reward) {
    for (auto& value : reward.currencyReward) prizes.push_back(value);
  };
  if (const MissionGroupAccessor* group = ActiveGroup()) {
    for (auto& mission : Waiting(*group)) {
      ++reached;
      if (mission->Reward().Identifier() == stars_.PrestigePointsIdentifier())
        stars += mission->Reward().Amount().ToInt();
    }
    if (!group->IsFinalGroup() && group->AllMissionsHaveReachedGoals()) add(group->GroupReward());
  }
  const int chests = std::min(stars_.MaxStarCount(), int(rewards_.StarLevelUpReward().size()));
  for (int star = stars_.EarnedStarCount(); star < chests && stars >= stars_.GetThresholdOfStar(star); ++star)
    add(rewards_.StarLevelUpReward()[std::size_t(star)]);
  if (reached >= missions_.TotalNumOfOverridenMissions() && !missions_.IsWorldCompleteRewardClaimed())
    add(missions_.CurrentWorldCompleteReward());
  controller_.NoteMissions(world_.WorldIdentifier(), reached, std::move(prizes));
}

void QuorEventPassSystem::ClaimWhatWaits() {
  if (MissionGroupAccessor* group = ActiveGroup()) {
    for (auto& mission : Waiting(*group)) mission->AttemptComplete();
    if (!group->IsFinalGroup()) group->AttemptCompleteGroup();
  }
  slots_.ClaimWorldCompleteReward();
}

void QuorEventPassSystem::OnThresholdSurpassed(int threshold) {
  passes_.GetCurrent().UnlockThreshold(threshold);
}

}  // namespace ladle::world::inline systems
