#pragma once
#include <string>
#include <vector>

#include "game/data/forward.hpp"
#include "game/missions/forward.hpp"
#include "game/world_core/interfaces/world_completion.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// How many missions the world has, and how far the player is with them.
class MissionSystemAccessor final : public IWorldCompletion {
 public:
  INJECTED(MissionSystemAccessor,
           (const MissionData& missionData, const PersistentStateData& state, MissionController& controller));

  /// Until then no mission counts, and none can be asked for. MissionSystemEnabled tells of the moment.
  bool MissionsEnabled() const { return missionsEnabled_; }
  void SetMissionsEnabled(bool enabled) { missionsEnabled_ = enabled; }

  /// Of all groups, and the final ones.
  int TotalNumOfOverridenMissions() const { return total_; }
  int CompletedMissionCount() const;
  int RemainingMissionCount() const { return total_ - CompletedMissionCount(); }
  int UnlockNextWorldMissionAmount() const;
  /// Until the next world opens; negative after that.
  int RemainingWorldMissionCount() const { return UnlockNextWorldMissionAmount() - CompletedMissionCount(); }

  bool IsAllMissionsCompleted() const override { return total_ > 0 && RemainingMissionCount() <= 0; }
  Reward CurrentWorldCompleteReward() const override;
  bool IsWorldCompleteRewardClaimed() const override;
  bool TakeWorldCompleteReward() override;

  // How many slots the last group has: as set for fewer completed missions, and as set for just so many. The getters
  // throw an AccessorException where nothing is set.
  bool HasOverridenSimultaneousMissionCountBefore(int completedMissionCount) const;
  int GetLatestOverridenSimultaneousMissionCountBefore(int completedMissionCount) const;
  bool HasOverridenSimultaneousMissionCountAfter(int completedMissionCount) const;
  int GetOverridenSimultaneousMissionCountAfter(int completedMissionCount) const;

 private:
  const SimultaneousMissionCountOverrideData* OverrideBefore(int completedMissionCount) const;
  const SimultaneousMissionCountOverrideData* OverrideAt(int completedMissionCount) const;

  const MissionSystemSettings& settings_;
  const PersistentMissionData& record_;
  MissionController& controller_;
  const int total_;
  bool missionsEnabled_ = false;
};

}  // namespace ladle::world::inline accessors
