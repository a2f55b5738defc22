/*
 * Answers questions about a mission group straight from the saved record, and tells listeners when
 * the group as a whole becomes claimable or stops being so. Each MissionGroupAccessor looks its
 * group up again on every question, so it can outlive the group or be made before it. Mission
 * signals make it compare the present answers with those it told last. MissionGroupContextAccessor
 * makes one accessor for each id on first use and keeps it.
 */
#include "game/missions/mission_group_accessor.hpp"

#include "game/data/persistent_state_data.hpp"
#include "game/missions/kinds/quor_mission.hpp"
#include "game/missions/mission_lookup.hpp"
#include "game/missions/quor_mission_controller.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/exceptions.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world {

// The two told values start from the present state, so a group that is already complete when its
// accessor is made causes no notice. They are computed from the record and the id, which must
// therefore be declared before them in the class.
MissionGroupAccessor::MissionGroupAccessor(int groupId, const MissionData& missionData,
                                           const PersistentStateData& state, QuorMissionController& controller,
                                           SignalBus& signals)
    : groupId_(groupId),
      settings_(missionData.missionSystemSettings),
      record_(state.persistentMissionData),
      controller_(controller),
      signals_(signals),
      toldCompletable_(AllMissionsAreCompleted()),
      toldGoalsReached_(AllMissionsHaveReachedGoals()) {
  auto look = [this] { TellWhatChanged(); };
  listening_ += signals.on<MissionSkeletonLinked>(look);
  listening_ += signals.on<MissionSkeletonCompleted>(look);
  listening_ += signals.on<MissionGoalReached>(look);
}

// Runs for signals of any group, and speaks only when an answer differs from the last one. While
// the group does not exist nothing is told, and the old answers are kept. The new value is stored
// before listeners are called, so one that leads back here does not cause the same notice twice.
void MissionGroupAccessor::TellWhatChanged() {
  if (!MissionGroupCurrentlyExists()) return;
  const bool completable = AllMissionsAreCompleted(), goalsReached = AllMissionsHaveReachedGoals();
  if (std::exchange(toldCompletable_, completable) != completable) completableStateChange_(completable);
  if (std::exchange(toldGoalsReached_, goalsReached) != goalsReached)
    signals_.fire(MissionGroupRewardStateChanged{groupId_, goalsReached});
}

const MissionGroup& MissionGroupAccessor::Group() const {
  if (auto* group = FindGroup(record_, groupId_)) return *group;
  throw AccessorException(*this, "Mission group with id " + toText(groupId_) + " currently doesn't exist.");
}

bool MissionGroupAccessor::MissionGroupCurrentlyExists() const {
  return FindGroup(record_, groupId_);
}

bool MissionGroupAccessor::IsFinalGroup() const {
  return IsLastGroup(settings_, groupId_);
}

// Its reward

const Reward& MissionGroupAccessor::GroupReward() const {
  return Group().groupReward;
}

bool MissionGroupAccessor::AllMissionsAreCompleted() const {
  return MissionGroupCurrentlyExists() && AreAllSlotsComplete(Group());
}

bool MissionGroupAccessor::AllMissionsHaveReachedGoals() const {
  if (!MissionGroupCurrentlyExists()) return false;
  // A claimed slot counts even if its mission is no longer live; an unclaimed one needs a live
  // mission that is set up and at its goal. With one slot claimed, one at its goal and one still
  // open the answer is false. Once the third reaches its goal it is true, while
  // AllMissionsAreCompleted stays false until the claims are made.
  return std::all_of(Group().missions.begin(), Group().missions.end(), [this](const MissionSkeleton& slot) {
    auto mission = FindLive(record_, slot.missionIdentifier);
    return slot.isComplete || (mission && mission->IsSetup() && mission->IsGoalAchieved());
  });
}

bool MissionGroupAccessor::AttemptCompleteGroup() {
  // Group() throws when the group does not exist, so the controller is not asked in that case.
  return controller_.AttemptCompleteGroup(Group().groupId);
}

// Its slots

int MissionGroupAccessor::MissionCount() const {
  return int(Group().missions.size());
}

// All groups

MissionGroupContextAccessor::MissionGroupContextAccessor(const MissionData& missionData,
                                                         const PersistentStateData& state,
                                                         Factory<MissionGroupAccessor, int> make)
    : settings_(missionData.missionSystemSettings), record_(state.persistentMissionData), make_(make) {}

bool MissionGroupContextAccessor::IsGroupIdValid(int groupId) const {
  // Says only that the id is in range, not that the group exists now. With a groupCount of 5, ids
  // 0 to 4 are valid, while 5 and the -1 of GetActiveGroup are not.
  return 0 <= groupId && groupId < settings_.groupCount;
}

int MissionGroupContextAccessor::GetActiveGroup() const {
  return record_.activeGroup;
}

MissionGroupAccessor& MissionGroupContextAccessor::Get(int groupId) {
  if (!IsGroupIdValid(groupId)) throw AccessorException(*this, "Invalid group id " + toText(groupId));
  // The entry is empty until the factory has answered. If that throws, the empty entry stays and
  // the next call tries again. The map owns the accessor, so callers hold a reference only.
  auto& accessor = generatedAccessors_[groupId];
  if (!accessor) accessor = make_(groupId);
  return *accessor;
}

}  // namespace ladle::world
