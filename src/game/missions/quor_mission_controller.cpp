#include "game/missions/quor_mission_controller.hpp"

#include "foundation/logging/logger.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/missions/kinds/quor_mission.hpp"
#include "game/missions/mission_controller.hpp"
#include "game/missions/mission_group_controller.hpp"
#include "game/missions/mission_lookup.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/exceptions.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world {

QuorMissionController::QuorMissionController(const MissionData& missionData, PersistentStateData& state,
                                             MissionController& missions, MissionGroupController& groups,
                                             SignalBus& signals, zeph::IZephLogger& logger)
    : settings_(missionData.missionSystemSettings),
      record_(state.persistentMissionData),
      missions_(missions),
      groups_(groups),
      signals_(signals),
      logger_(logger) {}

// Groups

void QuorMissionController::GenerateGroupWithId(int groupId) {
  if (groups_.MissionGroupExists(groupId))
    throw ControllerException(*this, "Group with ID " + toText(groupId) + " already exists");
  const PremadeMissionGroup* premade = FindPremadeGroup(settings_, groupId);
  if (!premade) throw ControllerException(*this, "Generated groups currently not supported.");
  groups_.CreateMissionGroup(groupId, premade->groupReward);
  // Newer content may have moved a mission here that the player has had already.
  for (auto& mission : premade->missions) {
    const std::string& identifier = mission.missionIdentifier;
    if (!record_.completedMissions.Contains(identifier) && !FindLive(record_, identifier)) Append(groupId, mission);
  }
}

void QuorMissionController::GenerateNextGroup() {
  const int next = record_.activeGroup + 1;
  if (next < settings_.groupCount) GenerateGroupWithId(next);
  SetActiveGroup(next < settings_.groupCount ? next : -1);
}

void QuorMissionController::SetActiveGroup(int groupId) {
  record_.activeGroup = groupId;
  signals_.fire(ActiveMissionGroupChanged{groupId});
}

void QuorMissionController::RemoveGroupWithId(int groupId) {
  if (!groups_.MissionGroupExists(groupId))
    throw ControllerException(*this, "Group with ID " + toText(groupId) + " does not exists");
  groups_.UnlinkGroup(groupId, [this](auto& slot) { CleanUpSkeleton(slot); });
  groups_.RemoveMissionGroup(groupId);
}

// Claims

bool QuorMissionController::AttemptCompleteMission(const MissionIdentifier& missionIdentifier) {
  for (auto& group : record_.generatedMissionGroups) {
    const int missionId = IndexOfSlot(group, missionIdentifier.ToString());
    if (missionId < 0) continue;
    if (group.missions[std::size_t(missionId)].isComplete || !missions_.AttemptCompleteMission(missionIdentifier))
      return false;
    groups_.CompleteMissionSkeleton(group.groupId, missionId);
    return true;
  }
  return false;
}

bool QuorMissionController::AttemptCompleteGroup(int groupId) {
  const MissionGroup* group = FindGroup(record_, groupId);
  if (!group) throw ControllerException(*this, "Attempted to complete an invalid group. Id: " + toText(groupId));
  if (!AreAllSlotsComplete(*group)) return false;
  groups_.CompleteGroup(groupId);
  RemoveGroupWithId(groupId);
  return true;
}

// Slots

void QuorMissionController::RegenerateMission(int groupId, int missionId) {
  if (!groups_.MissionGroupExists(groupId))
    throw ControllerException(*this, "Attempted to regenerate a mission of an invalid group. Id: " + toText(groupId));
  if (!groups_.MissionSkeletonExists(groupId, missionId))
    throw ControllerException(
        *this, "Attempted to regenerate an invalid mission. Id: " + toText(groupId) + " / " + toText(missionId));
  groups_.UnlinkSkeleton(groupId, missionId, [this](auto& slot) { CleanUpSkeleton(slot); });

  const PremadeMission* next = FirstUnplayed(settings_.finalMissions, record_);
  if (!next || next->missionIdentifier.empty()) {
    groups_.RemoveMissionSkeleton(groupId, missionId);
    return signals_.fire(MissionFailedToRegenerate{groupId, missionId});
  }
  const MissionIdentifier identifier = GoLive(*next);
  groups_.ReplaceMissionSkeleton(groupId, missionId, *next);
  groups_.LinkMissionToSkeleton(groupId, missionId, identifier);
  signals_.fire(MissionRegenerated{groupId, missionId});
}

void QuorMissionController::GenerateAndAppendMissionToGroup(int groupId, int missionIdx) {
  const PremadeMission* next = FirstUnplayed(settings_.finalMissions, record_);
  if (!next) return;
  Append(groupId, *next);
  signals_.fire(MissionGeneratedAndAppended{groupId, missionIdx});
}

void QuorMissionController::Append(int groupId, const PremadeMission& premade) {
  const MissionIdentifier identifier = GoLive(premade);
  groups_.LinkMissionToSkeleton(groupId, groups_.CreateMissionSkeleton(groupId, premade), identifier);
}

/// In place of a mission that cannot be read or played, the player gets the first that can, under its identifier.
MissionIdentifier QuorMissionController::GoLive(const PremadeMission& premade) {
  const auto identifier = MissionIdentifier::FromString(premade.missionIdentifier);
  auto add = [&](const PremadeMission& from) {
    auto mission = QuorMissionBase::Read(from.missionJson);
    try {
      if (mission) missions_.AddNewMission(mission, identifier);
      return mission != nullptr;
    } catch (const ControllerException&) {
      return false;
    }
  };
  if (add(premade)) return identifier;
  logger_.E("Invalid Mission Caught. ID: {0}", {premade.missionIdentifier});
  for (auto* other : PremadeMissions(settings_))
    if (other != &premade && add(*other)) return identifier;
  throw ControllerException(*this, "No mission can stand in for " + premade.missionIdentifier);
}

void QuorMissionController::CleanUpSkeleton(const MissionSkeleton& slot) {
  missions_.RemoveMission(MissionIdentifier::FromString(slot.missionIdentifier));
}

}  // namespace ladle::world
