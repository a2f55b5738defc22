/*
 * Describes the mission records and converts a world's missions between live objects and the texts
 * that a save holds. beforeWrite() has to run before the fields are written and afterRead() after
 * they were read, since only missions_ is among the described fields.
 */
#include "game/data/persistent_mission_data.hpp"

#include "foundation/missions/mission_base.hpp"

namespace ladle::inline data {

FIELDS(MissionSkeleton, belongingGroup, missionIdentifier, isComplete, reward, remainingShuffle, shuffleAlgorithm)
FIELDS(MissionGroup, groupId, missions, isComplete, groupReward)
FIELDS(PersistentMissionData, missions_, completedMissions, generatedMissionGroups, activeGroup, totalMissionCount)

void PersistentMissionData::beforeWrite() {
  missions_.clear();
  for (auto& mission : live_) missions_.push_back(zeph::MissionBase::Serialize(mission));
  // The unread texts go behind the live ones, so a mission that nothing here could read moves to
  // the end of the list.
  missions_.insert(missions_.end(), unknown_.begin(), unknown_.end());
}

void PersistentMissionData::afterRead() {
  live_.clear();
  unknown_.clear();
  for (auto& text : missions_) {
    if (auto mission = zeph::MissionBase::Deserialize(text))
      live_.push_back(std::move(mission));
    else
      unknown_.push_back(text);
  }
}

}  // namespace ladle::inline data
