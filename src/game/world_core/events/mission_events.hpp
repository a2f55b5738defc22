/*
 * Carries news of missions, their groups and their slots to listeners, as plain structs without
 * logic. The first events, up to the change of progress, hand on a pointer to the mission itself;
 * those that follow give group and slot numbers, with an identifier where the mission's name
 * counts. A struct with Markers also belongs to the IDataChangeSignal family, so a listener to
 * that family can hear it without knowing its type.
 */
#pragma once
#include "foundation/forward.hpp"
#include "game/world_core/events/markers.hpp"
#include "game/world_core/events/mission_identifier.hpp"
#include "kernel/describe.hpp"
#include "kernel/type_key.hpp"

/// Missions stand in groups, each in a slot of its group. Slots and groups are told by their numbers.
namespace ladle::world::inline missions {

class QuorMissionBase;

// Missions

struct NewMissionAdded {
  // The zeph:: is needed: the member has the name of its type, and C++ forbids a plain MissionBase
  // to change its meaning within the struct. The event never deletes the mission, so a listener
  // that keeps the pointer must know how long the mission lives.
  zeph::MissionBase* MissionBase = nullptr;
  DESCRIBED(NewMissionAdded);
};
struct MissionRegistered {
  zeph::MissionBase* MissionBase = nullptr;
  DESCRIBED(MissionRegistered);
};
struct MissionGoalReached {
  using Markers = Types<IDataChangeSignal>;
  zeph::MissionBase* MissionBase = nullptr;
  DESCRIBED(MissionGoalReached);
};
struct MissionCompleted {
  using Markers = Types<IDataChangeSignal>;
  zeph::MissionBase* MissionBase = nullptr;
  int completedMissionCount = 0;
  DESCRIBED(MissionCompleted);
};
struct MissionRemoved {
  zeph::MissionBase* MissionBase = nullptr;
  DESCRIBED(MissionRemoved);
};
struct MissionProgressChanged {
  using Markers = Types<IDataChangeSignal>;
  // A QuorMissionBase here, not a zeph::MissionBase as in the events above, so a handler shared
  // with them has to allow for both types.
  QuorMissionBase* MissionBase = nullptr;
  // Old and new value come together, so a listener can work out the step itself: from 0.25 to 0.75
  // it is 0.5.
  float PreviousProgress = 0, Progress = 0;
  bool IsGoalReached = false;
  DESCRIBED(MissionProgressChanged);
};
struct MissionRegenerated {
  int GroupId = 0, MissionId = 0;
  DESCRIBED(MissionRegenerated);
};
struct MissionFailedToRegenerate {
  int GroupId = 0, MissionId = 0;
  DESCRIBED(MissionFailedToRegenerate);
};
struct MissionGeneratedAndAppended {
  int GroupId = 0, MissionIdx = 0;
  DESCRIBED(MissionGeneratedAndAppended);
};
struct MissionCompletedWithoutRegeneration {
  int GroupId = 0, MissionId = 0;
  DESCRIBED(MissionCompletedWithoutRegeneration);
};

// Groups

struct MissionGroupCreated {
  using Markers = Types<IDataChangeSignal>;
  int GroupId = 0;
  DESCRIBED(MissionGroupCreated);
};
struct MissionGroupRemoved {
  int GroupId = 0;
  DESCRIBED(MissionGroupRemoved);
};
struct MissionGroupCompleted {
  using Markers = Types<IDataChangeSignal>;
  int GroupId = 0;
  DESCRIBED(MissionGroupCompleted);
};
struct MissionGroupRewardStateChanged {
  int GroupId = 0;
  bool AllMissionReachedGoals = false;
  DESCRIBED(MissionGroupRewardStateChanged);
};
struct ActiveMissionGroupChanged {
  int ActiveGroup = 0;
  DESCRIBED(ActiveMissionGroupChanged);
};

// Slots

struct MissionSkeletonCreated {
  using Markers = Types<IDataChangeSignal>;
  int GroupId = 0, MissionId = 0;
  DESCRIBED(MissionSkeletonCreated);
};
struct MissionSkeletonLinked {
  int GroupId = 0, MissionId = 0;
  // The mission's text identifier, while MissionId beside it is the number of the slot.
  MissionIdentifier LinkedMissionId;
  DESCRIBED(MissionSkeletonLinked);
};
struct MissionSkeletonUnlinked {
  int GroupId = 0, MissionId = 0;
  MissionIdentifier UnlinkedMissionId;
  DESCRIBED(MissionSkeletonUnlinked);
};
struct MissionSkeletonCompleted {
  using Markers = Types<IDataChangeSignal>;
  int GroupId = 0;
  // Unlike in the other slot events, this is the text identifier and not a slot number.
  MissionIdentifier MissionId;
  bool AllMissionsInGroupComplete = false;
  DESCRIBED(MissionSkeletonCompleted);
};
struct MissionSkeletonRemoved {
  int GroupId = 0, MissionId = 0;
  DESCRIBED(MissionSkeletonRemoved);
};
struct MissionAddressChanged {
  int PreviousGroupId = 0, PreviousMissionId = 0, NewGroupId = 0, NewMissionId = 0;
  bool RemainingMissionsAreEven = false;
  DESCRIBED(MissionAddressChanged);
};

}  // namespace ladle::world::inline missions

namespace ladle::world::inline events {

struct MissionSystemEnabled {};
/// So many missions are done that the next world opens.
struct WorldUnlockMissionCompleted {};
/// All of the world's missions are done.
struct LastMissionComplete {
  using Markers = Types<IDataChangeSignal>;
};
/// The player has taken what he gets for that.
struct WorldCompleteRewardClaimed {
  using Markers = Types<IDataChangeSignal>;
};

}  // namespace ladle::world::inline events
