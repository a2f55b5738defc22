#pragma once
#include <functional>
#include <map>

#include "game/data/forward.hpp"
#include "game/missions/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// One group of missions, also before its turn and after it. What it says of slots throws an AccessorException while
/// the group does not exist.
class MissionGroupAccessor final {
 public:
  INJECTED(MissionGroupAccessor, (int groupId, const MissionData& missionData, const PersistentStateData& state,
                                  QuorMissionController& controller, SignalBus& signals));

  int GroupId() const { return groupId_; }
  bool MissionGroupCurrentlyExists() const;
  /// Its slots are filled again, and it has nothing to claim as a whole.
  bool IsFinalGroup() const;

  const Reward& GroupReward() const;
  // Both are false while it does not exist.
  bool AllMissionsAreCompleted() const;
  /// All that are not claimed yet can be. MissionGroupRewardStateChanged tells when this changes.
  bool AllMissionsHaveReachedGoals() const;
  /// The player's claim; true when it was paid, and the next group is active.
  bool AttemptCompleteGroup();

  int MissionCount() const;

  Subscription RegisterToCompletableState(std::function<void(bool canBeCompleted)> listener) {
    return completableStateChange_.add(std::move(listener));
  }

 private:
  const MissionGroup& Group() const;
  void TellWhatChanged();

  const int groupId_;
  const MissionSystemSettings& settings_;
  const PersistentMissionData& record_;
  QuorMissionController& controller_;
  SignalBus& signals_;
  bool toldCompletable_, toldGoalsReached_;
  Event<bool> completableStateChange_;
  Subscriptions listening_;
};

class MissionGroupContextAccessor final {
 public:
  INJECTED(MissionGroupContextAccessor,
           (const MissionData& missionData, const PersistentStateData& state, Factory<MissionGroupAccessor, int> make));

  bool IsGroupIdValid(int groupId) const;
  /// -1 before the first and after the last.
  int GetActiveGroup() const;
  /// The same one for as long as the world lasts. Throws an AccessorException when the id is not valid.
  MissionGroupAccessor& Get(int groupId);

 private:
  const MissionSystemSettings& settings_;
  const PersistentMissionData& record_;
  Factory<MissionGroupAccessor, int> make_;
  std::map<int, Owned<MissionGroupAccessor>> generatedAccessors_;
};

}  // namespace ladle::world::inline accessors
