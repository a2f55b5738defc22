/*
 * Spells out the fields of the mission, group and slot events, so that each DESCRIBED in the
 * header has its FIELDS line here. The four events at the header's end carry nothing and have no
 * line.
 */
#include "game/world_core/events/mission_events.hpp"

namespace ladle::world {

// Names follow the members to the letter, uneven ones too: completedMissionCount starts small, and
// MissionGeneratedAndAppended has MissionIdx where its neighbours have MissionId.
FIELDS(NewMissionAdded, MissionBase)
FIELDS(MissionRegistered, MissionBase)
FIELDS(MissionGoalReached, MissionBase)
FIELDS(MissionCompleted, MissionBase, completedMissionCount)
FIELDS(MissionRemoved, MissionBase)
FIELDS(MissionProgressChanged, MissionBase, PreviousProgress, Progress, IsGoalReached)
FIELDS(MissionRegenerated, GroupId, MissionId)
FIELDS(MissionFailedToRegenerate, GroupId, MissionId)
FIELDS(MissionGeneratedAndAppended, GroupId, MissionIdx)
FIELDS(MissionCompletedWithoutRegeneration, GroupId, MissionId)
FIELDS(MissionGroupCreated, GroupId)
FIELDS(MissionGroupRemoved, GroupId)
FIELDS(MissionGroupCompleted, GroupId)
FIELDS(MissionGroupRewardStateChanged, GroupId, AllMissionReachedGoals)
FIELDS(ActiveMissionGroupChanged, ActiveGroup)
FIELDS(MissionSkeletonCreated, GroupId, MissionId)
FIELDS(MissionSkeletonLinked, GroupId, MissionId, LinkedMissionId)
FIELDS(MissionSkeletonUnlinked, GroupId, MissionId, UnlinkedMissionId)
FIELDS(MissionSkeletonCompleted, GroupId, MissionId, AllMissionsInGroupComplete)
FIELDS(MissionSkeletonRemoved, GroupId, MissionId)
FIELDS(MissionAddressChanged, PreviousGroupId, PreviousMissionId, NewGroupId, NewMissionId, RemainingMissionsAreEven)

}  // namespace ladle::world
