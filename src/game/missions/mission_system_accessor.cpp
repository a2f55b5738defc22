#include "game/missions/mission_system_accessor.hpp"

#include "game/data/persistent_state_data.hpp"
#include "game/missions/kinds/quor_mission.hpp"
#include "game/missions/mission_controller.hpp"
#include "game/missions/mission_lookup.hpp"
#include "game/world_core/exceptions.hpp"
#include "kernel/text.hpp"

namespace ladle::world {

MissionSystemAccessor::MissionSystemAccessor(const MissionData& missionData, const PersistentStateData& state,
                                             MissionController& controller)
    : settings_(missionData.missionSystemSettings),
      record_(state.persistentMissionData),
      controller_(controller),
      total_(int(PremadeMissions(settings_).size())) {}

int MissionSystemAccessor::CompletedMissionCount() const {
  return int(record_.completedMissions.Count());
}

int MissionSystemAccessor::UnlockNextWorldMissionAmount() const {
  return settings_.unlockWorldMissionAmount;
}

// The reward for all of them

Reward MissionSystemAccessor::CurrentWorldCompleteReward() const {
  return settings_.missionsCompleteReward;
}

bool MissionSystemAccessor::IsWorldCompleteRewardClaimed() const {
  return controller_.IsWorldCompleteRewardClaimed();
}

bool MissionSystemAccessor::TakeWorldCompleteReward() {
  if (!IsAllMissionsCompleted() || IsWorldCompleteRewardClaimed()) return false;
  controller_.ClaimWorldCompleteReward();
  return true;
}

// Slots

const SimultaneousMissionCountOverrideData* MissionSystemAccessor::OverrideBefore(int completedMissionCount) const {
  const SimultaneousMissionCountOverrideData* latest = nullptr;
  for (auto& entry : settings_.missionCountOverrideList)
    if (entry.overrideIndex < completedMissionCount) latest = &entry;
  return latest;
}

const SimultaneousMissionCountOverrideData* MissionSystemAccessor::OverrideAt(int completedMissionCount) const {
  for (auto& entry : settings_.missionCountOverrideList)
    if (entry.overrideIndex == completedMissionCount) return &entry;
  return nullptr;
}

bool MissionSystemAccessor::HasOverridenSimultaneousMissionCountBefore(int completedMissionCount) const {
  return OverrideBefore(completedMissionCount);
}

int MissionSystemAccessor::GetLatestOverridenSimultaneousMissionCountBefore(int completedMissionCount) const {
  if (auto* entry = OverrideBefore(completedMissionCount)) return entry->simultaneousMissionCount;
  throw AccessorException(*this, "There are no simultaneousMissionCountOverrideData with index smaller than " +
                                     toText(completedMissionCount));
}

bool MissionSystemAccessor::HasOverridenSimultaneousMissionCountAfter(int completedMissionCount) const {
  return OverrideAt(completedMissionCount);
}

int MissionSystemAccessor::GetOverridenSimultaneousMissionCountAfter(int completedMissionCount) const {
  if (auto* entry = OverrideAt(completedMissionCount)) return entry->simultaneousMissionCount;
  throw AccessorException(
      *this, "There is no simultaneousMissionCountOverrideData with index " + toText(completedMissionCount));
}

}  // namespace ladle::world
