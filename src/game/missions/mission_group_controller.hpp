#pragma once
#include <functional>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/data/persistent_mission_data.hpp"
#include "game/missions/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline controllers {

/// Changes the groups of the save and their slots, the skeletons, with a signal for each change. A slot is known by its
/// place in its group. What cannot be done throws a ControllerException, and changes nothing.
class MissionGroupController final : public Lifetime {
 public:
  /// Is shown a slot just before it loses its mission.
  using CleanUp = std::function<void(const MissionSkeleton&)>;

  INJECTED(MissionGroupController, (PersistentStateData & state, SignalBus& signals, zeph::IZephLogger& logger));

  bool MissionGroupExists(int groupId) const;
  void CreateMissionGroup(int groupId, const Reward& groupReward);
  /// All its slots must be complete.
  void CompleteGroup(int groupId);
  void UnlinkGroup(int groupId, const CleanUp& cleanUp);
  /// Its slots go first, from the last one on.
  void RemoveMissionGroup(int groupId);

  // A new slot has the reward and the shuffles of `like`, and no mission.
  bool MissionSkeletonExists(int groupId, int missionId) const;
  /// Answers its place, the last.
  int CreateMissionSkeleton(int groupId, const MissionSkeleton& like);
  void ReplaceMissionSkeleton(int groupId, int missionId, const MissionSkeleton& like);
  void LinkMissionToSkeleton(int groupId, int missionId, const MissionIdentifier& identifier);
  void UnlinkSkeleton(int groupId, int missionId, const CleanUp& cleanUp);
  void CompleteMissionSkeleton(int groupId, int missionId);
  /// At the end of the frame; the later ones then move up.
  void RemoveMissionSkeleton(int groupId, int missionId);

 private:
  MissionGroup& Group(int groupId, const char* complaint = "Attempted to access invalid missionSkeleton group: ");
  std::shared_ptr<MissionSkeleton> Slot(MissionGroup& group, int missionId);
  Task<> ChangeMissionAddress(int groupId, std::shared_ptr<MissionSkeleton> slot);

  PersistentMissionData& record_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::world::inline controllers
