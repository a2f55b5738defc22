/*
 * Works out what the player could claim from the active mission group, the stars and the world,
 * and claims it. ClaimAll and Prizes start from the same two helpers, ActiveGroup and
 * AtTheirGoals, and keep no results, so each call sees the present state. Prizes claims nothing:
 * it lists what claiming would bring.
 */
#include "game/missions/unclaimed_missions_accessor.hpp"

#include <algorithm>

#include "game/missions/mission_accessor.hpp"
#include "game/missions/mission_group_accessor.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/world_core/level_accessor.hpp"
#include "game/world_core/reward_accessor.hpp"

namespace ladle::world::inline accessors {

void UnclaimedMissionsAccessor::ClaimAll() {
  if (MissionGroupAccessor* group = ActiveGroup()) {
    // The missions go before their group. The list is a copy, so completing one cannot disturb the
    // loop.
    for (auto& mission : AtTheirGoals()) mission->AttemptComplete();
    if (!group->IsFinalGroup()) group->AttemptCompleteGroup();
  }
  slots_.ClaimWorldCompleteReward();
}

std::vector<CurrencyValue> UnclaimedMissionsAccessor::Prizes() const {
  std::vector<CurrencyValue> prizes;
  auto add = [&prizes](const Reward& reward) {
    for (auto& value : reward.currencyReward) prizes.push_back(value);
  };
  const MissionGroupAccessor* group = ActiveGroup();
  if (group && !group->IsFinalGroup() && group->AllMissionsHaveReachedGoals()) add(group->GroupReward());

  // Counts the points as they would be after claiming. With 12 points, 9 more waiting, 1 star
  // earned and thresholds 10, 20 and 30, the total of 21 adds the chest at index 1 and stops at
  // index 2.
  int stars = stars_.TotalPrestigePoints();
  for (auto& mission : AtTheirGoals())
    if (mission->Reward().Identifier() == stars_.PrestigePointsIdentifier())
      stars += mission->Reward().Amount().ToInt();
  const int chests = std::min(stars_.MaxStarCount(), int(rewards_.StarLevelUpReward().size()));
  for (int star = stars_.EarnedStarCount(); star < chests && stars >= stars_.GetThresholdOfStar(star); ++star)
    add(rewards_.StarLevelUpReward()[std::size_t(star)]);

  if (ReachedMissionCount() >= system_.TotalNumOfOverridenMissions() && !system_.IsWorldCompleteRewardClaimed())
    add(system_.CurrentWorldCompleteReward());
  return prizes;
}

int UnclaimedMissionsAccessor::ReachedMissionCount() const {
  return system_.CompletedMissionCount() + int(AtTheirGoals().size());
}

MissionGroupAccessor* UnclaimedMissionsAccessor::ActiveGroup() const {
  const int active = groups_.GetActiveGroup();
  // The group is fetched only after its id has proved valid. Null means there is no group to claim
  // from, which AtTheirGoals turns into an empty list.
  if (!system_.MissionsEnabled() || !groups_.IsGroupIdValid(active)) return nullptr;
  MissionGroupAccessor& group = groups_.Get(active);
  return group.MissionGroupCurrentlyExists() ? &group : nullptr;
}

std::vector<std::shared_ptr<MissionAccessor>> UnclaimedMissionsAccessor::AtTheirGoals() const {
  std::vector<std::shared_ptr<MissionAccessor>> missions;
  const MissionGroupAccessor* group = ActiveGroup();
  for (int slot = 0; group && slot < group->MissionCount(); ++slot) {
    if (!slots_.IsMissionValid(group->GroupId(), slot)) continue;
    auto mission = slots_.Get(group->GroupId(), slot);
    if (mission->IsGoalAchieved() && !mission->IsRewardClaimed()) missions.push_back(std::move(mission));
  }
  return missions;
}

}  // namespace ladle::world::inline accessors
