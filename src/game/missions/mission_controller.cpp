/*
 * Keeps the save's list of live missions in step with the manager that plays them, and announces
 * changes by signals. New missions and those of a loaded save both go through Register, but only
 * new ones are also put in the list here. Completing and removing find the mission by its
 * identifier, and throw when no live one has it. Where a method both changes the record and fires
 * a signal, the signal comes last, so listeners read the new state.
 */
#include "game/missions/mission_controller.hpp"

#include "foundation/missions/mission_exceptions.hpp"
#include "foundation/missions/mission_manager.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/missions/kinds/quor_mission.hpp"
#include "game/missions/mission_lookup.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/exceptions.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

MissionController::MissionController(PersistentStateData& state, zeph::MissionManager& manager, Container& container,
                                     SignalBus& signals)
    : state_(state),
      record_(state.persistentMissionData),
      manager_(manager),
      container_(container),
      signals_(signals) {}

void MissionController::AddNewMission(const std::shared_ptr<zeph::MissionBase>& mission,
                                      const MissionIdentifier& identifier) {
  // Comes first because it throws when the manager refuses: the save then stays without the
  // mission, and no signal speaks of it.
  Register(mission, identifier, zeph::OfflineUpdate::No);
  record_.Missions().push_back(mission);
  signals_.fire(NewMissionAdded{mission.get()});
}

void MissionController::RegisterMission(const std::shared_ptr<zeph::MissionBase>& mission,
                                        const MissionIdentifier& identifier) {
  Register(mission, identifier, zeph::OfflineUpdate::Yes);
  signals_.fire(MissionRegistered{mission.get()});
}

// A refusal by the manager reaches the caller as a ControllerException that names the identifier,
// whether it came as false or as a ZephMissionException. The injection stands outside the try, so
// its own failures pass through unchanged.
void MissionController::Register(const std::shared_ptr<zeph::MissionBase>& mission, const MissionIdentifier& identifier,
                                 zeph::OfflineUpdate offlineUpdate) {
  const std::string failed = "Failed to add missionSkeleton " + identifier.ToString() + " to IMissionManager";
  container_.inject(*mission);
  try {
    if (!manager_.RegisterMission(mission, identifier.ToString(), offlineUpdate))
      throw ControllerException(*this, failed);
  } catch (const zeph::ZephMissionException& failure) {
    throw ControllerException(*this, failed + ": " + failure.what());
  }
}

bool MissionController::AttemptCompleteMission(const MissionIdentifier& identifier) {
  auto mission = FindLive(record_, identifier.ToString());
  if (!mission)
    throw ControllerException(*this, "MissionController: attempted to complete an unregistered missionSkeleton");
  mission->AttemptComplete();
  // An open goal is no error: nothing is written down, and the claim can be tried again later.
  if (!mission->IsComplete()) return false;
  record_.completedMissions.Add(identifier.ToString());
  // The identifier is added before this, so the count includes the present mission: with four
  // others written down, it carries 5.
  signals_.fireAbstract(MissionCompleted{mission.get(), int(record_.completedMissions.Count())});
  return true;
}

void MissionController::RemoveMission(const MissionIdentifier& identifier) {
  auto mission = FindLive(record_, identifier.ToString());
  if (!mission)
    throw ControllerException(*this, "MissionController: attempted to remove an unregistered missionSkeleton");
  // The manager is asked first because a live mission need not be registered with it. The local
  // pointer keeps the mission alive past the erase, so the signal can still point to it.
  if (manager_.IsRegistered(identifier.ToString())) manager_.RemoveMission(identifier.ToString());
  std::erase(record_.Missions(), mission);
  signals_.fire(MissionRemoved{mission.get()});
}

// Fires no signal, and touches neither the manager's registrations nor the claimed flag of the
// world reward.
void MissionController::ClearMissionData() {
  record_.Missions().clear();
  record_.generatedMissionGroups.clear();
  record_.completedMissions.Clear();
  record_.activeGroup = -1;
}

void MissionController::ClaimWorldCompleteReward() {
  state_.worldCompleteRewardClaimed = true;
  signals_.fireAbstract(WorldCompleteRewardClaimed{});
}

bool MissionController::IsWorldCompleteRewardClaimed() const {
  return state_.worldCompleteRewardClaimed;
}

void MissionController::DebugCompleteActiveMission() {
  for (auto mission : record_.Missions())
    if (mission->IsSetup() && !mission->IsGoalAchieved()) return mission->DebugSetGolReached();
}

}  // namespace ladle::world
