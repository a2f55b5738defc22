#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/data/persistent_mission_data.hpp"
#include "game/missions/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/listeners.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

inline namespace missions {
struct SegmentedProgress;
}

inline namespace accessors {

struct MissionAddress {
  int GroupId = 0, MissionId = 0;
};

/// One mission in its slot, for a card to show. A claim may give the slot to another mission inside that very call: who
/// holds on to this can still read it then, and asks the MissionContextAccessor for the new one.
class MissionAccessor final : public std::enable_shared_from_this<MissionAccessor> {
 public:
  INJECTED(MissionAccessor,
           (MissionAddress address, const MissionData& missionData, const PersistentStateData& state,
            QuorMissionController& controller, const IVisualAccessor& visuals, const zeph::LocalizationUtils& texts));

  const std::string& MissionIdentifier() const { return slot_.missionIdentifier; }
  world::QuorMissionBase& QuorMissionBase() const { return *mission_; }
  /// Its slot, which moves up when an earlier one goes.
  int CurrentMissionId() const;
  /// The first of the last group.
  bool IsSignatureMission() const { return isSignatureMission_; }
  const CurrencyValue& Reward() const { return slot_.reward; }

  /// 1 at the goal. That of an upgrade counts from where the player stood, and is negative while he lacks the thing.
  float Progress() const;
  SegmentedProgress GetSegmentedProgress() const;
  /// "7" of "10", "1.5M" of "4M".
  std::string ProgressText() const;
  std::string MaxProgressText() const;
  bool IsGoalAchieved() const;
  bool IsRewardClaimed() const;
  /// The player's claim; true when it was paid now.
  bool AttemptComplete();

  // In the language of the moment
  std::string GenerateMissionText() const;
  std::string GenerateDetailedMissionDescription() const;
  std::string GetSliderIcon() const;
  std::string GetMissionIconAddress() const;

  Subscription BindToProgressState(std::function<void(float progress)> listener, InstantCall call = InstantCall::Yes) {
    return Register(progressListeners_, std::move(listener), call, Progress());
  }
  Subscription BindToGoalAchievedState(std::function<void(bool state)> listener, InstantCall call = InstantCall::Yes) {
    return Register(goalReachedListeners_, std::move(listener), call, IsGoalAchieved());
  }
  /// Calls back before the claim is paid, and before another mission takes the slot.
  Subscription BindToCompletionState(std::function<void(bool state)> listener, InstantCall call = InstantCall::Yes) {
    return Register(completeListeners_, std::move(listener), call, IsRewardClaimed());
  }

 private:
  std::string Text(std::string MissionVisualData::* key) const;

  mutable MissionAddress address_;  // where it was last seen
  const PersistentMissionData& record_;
  MissionSkeleton slot_;  // as it was when this was made
  std::shared_ptr<world::QuorMissionBase> mission_;
  bool isSignatureMission_;
  QuorMissionController& controller_;
  const IVisualAccessor& visuals_;
  const zeph::LocalizationUtils& texts_;
  Event<float> progressListeners_;
  Event<bool> goalReachedListeners_, completeListeners_;
  Subscriptions listening_;
};

/// The missions that the player has before him, by group and slot.
class MissionContextAccessor final {
 public:
  INJECTED(MissionContextAccessor, (const PersistentStateData& state, Factory<MissionAccessor, MissionAddress> make,
                                    MissionSystemAccessor& system, MissionController& controller,
                                    EconomyContextAccessor& economy, SignalBus& signals));

  /// Whether there is such a slot, with a mission that is being played.
  bool IsMissionValid(int groupId, int missionId) const;
  /// The same one for as long as the slot has that mission. Throws an AccessorException when it is not valid.
  std::shared_ptr<MissionAccessor> Get(int groupId, int missionId);
  std::shared_ptr<MissionAccessor> Get(const std::string& missionIdentifier);

  // The reward for all of them
  bool IsAllMissionsCompleted() const;
  Reward MissionCompleteReward() const;
  bool IsWorldCompleteRewardClaimed() const;
  /// Pays its first amount; false when it is not earned, or was paid before.
  bool ClaimWorldCompleteReward();

  void DebugSetGoalReached();

 private:
  const PersistentMissionData& record_;
  Factory<MissionAccessor, MissionAddress> make_;
  MissionSystemAccessor& system_;
  MissionController& controller_;
  EconomyContextAccessor& economy_;
  std::map<std::string, std::shared_ptr<MissionAccessor>> generatedAccessors_;  // by identifier
  Subscription listening_;
};

}  // namespace accessors
}  // namespace ladle::world
