#pragma once
#include "game/data/mission_data.hpp"
#include "game/missions/forward.hpp"

/// Finds things in a world's missions, as content and as saved. What is not there is absent.
namespace ladle::world::inline missions {

/// All that the world has: those of its groups, then the final ones.
std::vector<const PremadeMission*> PremadeMissions(const MissionSystemSettings& settings);
const PremadeMission* FindPremade(const MissionSystemSettings& settings, const std::string& identifier);
const PremadeMissionGroup* FindPremadeGroup(const MissionSystemSettings& settings, int groupId);
/// The one whose slots are filled again.
inline bool IsLastGroup(const MissionSystemSettings& settings, int groupId) {
  return groupId + 1 == settings.groupCount;
}

std::shared_ptr<QuorMissionBase> FindLive(const PersistentMissionData& record, const std::string& identifier);
const MissionGroup* FindGroup(const PersistentMissionData& record, int groupId);
MissionGroup* FindGroup(PersistentMissionData& record, int groupId);
/// -1 when no slot of the group has that mission.
int IndexOfSlot(const MissionGroup& group, const std::string& identifier);
bool AreAllSlotsComplete(const MissionGroup& group);

/// The first of them that the player has neither completed nor before him.
const PremadeMission* FirstUnplayed(const std::vector<PremadeMission>& missions, const PersistentMissionData& record);

}  // namespace ladle::world::inline missions
