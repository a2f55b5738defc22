#include "game/missions/mission_lookup.hpp"

#include "game/missions/kinds/quor_mission.hpp"

namespace ladle::world::inline missions {

std::vector<const PremadeMission*> PremadeMissions(const MissionSystemSettings& settings) {
  std::vector<const PremadeMission*> all;
  for (auto& group : settings.overriddenMissionGroups)
    for (auto& mission : group.missions) all.push_back(&mission);
  for (auto& mission : settings.finalMissions) all.push_back(&mission);
  return all;
}

const PremadeMission* FindPremade(const MissionSystemSettings& settings, const std::string& identifier) {
  for (auto* mission : PremadeMissions(settings))
    if (mission->missionIdentifier == identifier) return mission;
  return nullptr;
}

const PremadeMissionGroup* FindPremadeGroup(const MissionSystemSettings& settings, int groupId) {
  for (auto& group : settings.overriddenMissionGroups)
    if (group.groupId == groupId) return &group;
  return nullptr;
}

std::shared_ptr<QuorMissionBase> FindLive(const PersistentMissionData& record, const std::string& identifier) {
  for (auto& mission : record.Missions())
    if (mission->Identifier() == identifier) return std::dynamic_pointer_cast<QuorMissionBase>(mission);
  return nullptr;
}

const MissionGroup* FindGroup(const PersistentMissionData& record, int groupId) {
  for (auto& group : record.generatedMissionGroups)
    if (group.groupId == groupId) return &group;
  return nullptr;
}

MissionGroup* FindGroup(PersistentMissionData& record, int groupId) {
  return const_cast<MissionGroup*>(FindGroup(std::as_const(record), groupId));
}

int IndexOfSlot(const MissionGroup& group, const std::string& identifier) {
  for (std::size_t i = 0; i < group.missions.size(); ++i)
    if (group.missions[i].missionIdentifier == identifier) return int(i);
  return -1;
}

bool AreAllSlotsComplete(const MissionGroup& group) {
  return std::all_of(group.missions.begin(), group.missions.end(), [](auto& slot) { return slot.isComplete; });
}

const PremadeMission* FirstUnplayed(const std::vector<PremadeMission>& missions, const PersistentMissionData& record) {
  for (auto& mission : missions) {
    const std::string& identifier = mission.missionIdentifier;
    if (!record.completedMissions.Contains(identifier) && !FindLive(record, identifier)) return &mission;
  }
  return nullptr;
}

}  // namespace ladle::world::inline missions
