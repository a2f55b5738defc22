/*
 * Takes missions in by identifier, starts them and stops them again on removal. RegisterMission
 * checks, sets up, begins tracking and only then stores the mission, so one that fails on the way
 * is not found here.
 */
#include "foundation/missions/mission_manager.hpp"

#include "foundation/logging/logger.hpp"
#include "foundation/missions/mission_base.hpp"
#include "foundation/missions/mission_exceptions.hpp"
#include "kernel/text.hpp"

namespace ladle::zeph::inline mission {

bool MissionManager::RegisterMission(const std::shared_ptr<MissionBase>& mission, const std::string& identifier,
                                     OfflineUpdate offlineUpdate) {
  // Trimming serves this check only; the identifier is stored with its spaces.
  if (trim(identifier).empty()) throw InvalidMissionIdentifierException(identifier);
  if (IsRegistered(identifier)) throw DuplicateMissionIdentifierException(identifier);
  // Removal does not undo the setup, so a removed instance is refused as well.
  if (mission->IsSetup()) throw DuplicateMissionInstanceException(identifier);

  if (!mission->Setup(logger_, identifier)) return false;
  if (!mission->BeginTracking()) {
    // A hook that threw leaves the mission tracking, so OnStopTracking gets to undo what was half
    // begun.
    mission->StopTracking();
    return false;
  }
  // The goal may be reached already, by a report from OnBeginTracking or because the target is 0,
  // like the fresh value. It is stored all the same, and has no offline time to catch up with.
  if (mission->IsGoalAchieved()) {
    if (!mission->StopTracking()) return false;
  } else if (offlineUpdate == OfflineUpdate::Yes) {
    mission->RunHook(&MissionBase::UpdateGoalOfflineMission, "catching up with the time away");
  }
  registeredMissions_.emplace(identifier, mission);
  return true;
}

void MissionManager::RemoveMission(const std::string& identifier) {
  // Taken out before it is stopped, so a failing hook can't keep it registered and Dispose's loop
  // still ends. The node keeps the key and the mission alive until the return.
  auto entry = registeredMissions_.extract(identifier);
  if (!entry) throw MissionNotFoundException(identifier);
  MissionBase& mission = *entry.mapped();
  if (mission.IsTracking() && !mission.StopTracking())
    logger_.W("Some error occured while removing mission '{0}'", {entry.key()});
}

MissionBase& MissionManager::GetMission(const std::string& identifier) const {
  auto entry = registeredMissions_.find(identifier);
  if (entry == registeredMissions_.end()) throw InvalidMissionIdentifierException(identifier);
  return *entry->second;
}

void MissionManager::Dispose() {
  while (!registeredMissions_.empty()) RemoveMission(registeredMissions_.begin()->first);
}

}  // namespace ladle::zeph::inline mission
