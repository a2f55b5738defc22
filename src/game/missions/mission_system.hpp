#pragma once
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/missions/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

inline namespace missions {
struct MissionSkeletonCompleted;
}
inline namespace tutorials {
struct TutorialTriggerData;
}

inline namespace systems {

/// Switches a world's missions on, at once or with the recipe that its tutorials name, and sees to what follows a
/// claim: the reward, the next mission or group, and word that the next world is earned.
///
/// All of a claim happens inside its call, so a save has either all of it or nothing.
class MissionSystem final : public IInitializable, public IDisposable {
 public:
  INJECTED(MissionSystem,
           (const MissionData& missionData, const PersistentStateData& state, const TutorialTriggerData* tutorials,
            const SessionInfo* session, Lazy<RecipeContextAccessor> recipes, MissionSystemAccessor& accessor,
            MissionController& missions, QuorMissionController& progression, MissionRepairController& repair,
            IRewardSystem& rewards, RewardAccessor& rewardAccessor, const Clock& clock, SignalBus& signals,
            zeph::IZephLogger& logger));

  void Initialize() override;
  void Dispose() override { listening_.clear(); }
  /// Only the first call counts.
  void Enable();
  bool IsEnabled() const;

 private:
  /// False when one had to be dropped.
  bool RegisterMissionsInPersistence();
  void ResumeGroup();
  void OnMissionSkeletonComplete(const MissionSkeletonCompleted& data);
  void Pay(const CurrencyValue& reward, const MissionSkeletonCompleted& data);
  void WidenGroup(const MissionGroup& group, int completed);
  void OnMissionGroupComplete(int groupId);
  void OpenStarChest(int starIndex);

  const MissionSystemSettings& settings_;
  const PersistentMissionData& record_;
  std::string enablerRecipe_;
  Lazy<RecipeContextAccessor> recipes_;
  MissionSystemAccessor& accessor_;
  MissionController& missions_;
  QuorMissionController& progression_;
  MissionRepairController& repair_;
  IRewardSystem& rewards_;
  RewardAccessor& rewardAccessor_;
  const Clock& clock_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;
  Subscriptions listening_;
};

}  // namespace systems
}  // namespace ladle::world
