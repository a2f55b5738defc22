#pragma once
#include <memory>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/data/mission_data.hpp"
#include "game/missions/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

/// Takes the player through the groups of his world: it makes each from the content when its turn has come, carries out
/// his claims, and fills the slots of the last group from the final missions. Misuse throws a ControllerException.
class QuorMissionController final {
 public:
  INJECTED(QuorMissionController,
           (const MissionData& missionData, PersistentStateData& state, MissionController& missions,
            MissionGroupController& groups, SignalBus& signals, zeph::IZephLogger& logger));

  void GenerateGroupWithId(int groupId);
  /// The one after the active one becomes active; after the last, none.
  void GenerateNextGroup();
  void SetActiveGroup(int groupId);
  void RemoveGroupWithId(int groupId);

  /// True when this very call has completed it, which the MissionSystem has rewarded by then.
  bool AttemptCompleteMission(const MissionIdentifier& missionIdentifier);
  /// False while one of its missions is unclaimed. Otherwise the next group has taken its place.
  bool AttemptCompleteGroup(int groupId);

  /// The slot gets the next final mission, or goes when there is none.
  void RegenerateMission(int groupId, int missionId);
  /// One slot more, if there is a final mission for it. `missionIdx` is only handed on in the signal.
  void GenerateAndAppendMissionToGroup(int groupId, int missionIdx);

 private:
  MissionIdentifier GoLive(const PremadeMission& premade);
  void Append(int groupId, const PremadeMission& premade);
  void CleanUpSkeleton(const MissionSkeleton& slot);

  const MissionSystemSettings& settings_;
  PersistentMissionData& record_;
  MissionController& missions_;
  MissionGroupController& groups_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::world::inline controllers
