#include "game/missions/mission_system.hpp"

#include "foundation/logging/logger.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/session_info.hpp"
#include "game/data/tutorial_trigger_data.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/missions/kinds/quor_mission.hpp"
#include "game/missions/mission_controller.hpp"
#include "game/missions/mission_lookup.hpp"
#include "game/missions/mission_repair_controller.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/missions/quor_mission_controller.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/analytics_text.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/exceptions.hpp"
#include "game/world_core/interfaces/reward_system.hpp"
#include "game/world_core/reward_accessor.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world {

MissionSystem::MissionSystem(const MissionData& missionData, const PersistentStateData& state,
                             const TutorialTriggerData* tutorials, const SessionInfo* session,
                             Lazy<RecipeContextAccessor> recipes, MissionSystemAccessor& accessor,
                             MissionController& missions, QuorMissionController& progression,
                             MissionRepairController& repair, IRewardSystem& rewards, RewardAccessor& rewardAccessor,
                             const Clock& clock, SignalBus& signals, zeph::IZephLogger& logger)
    : settings_(missionData.missionSystemSettings),
      record_(state.persistentMissionData),
      enablerRecipe_(tutorials && !(session && session->AreTutorialsOff()) ? tutorials->missionSystemEnablerRecipe
                                                                           : ""),
      recipes_(recipes),
      accessor_(accessor),
      missions_(missions),
      progression_(progression),
      repair_(repair),
      rewards_(rewards),
      rewardAccessor_(rewardAccessor),
      clock_(clock),
      signals_(signals),
      logger_(logger) {}

// The start

void MissionSystem::Initialize() {
  if (enablerRecipe_.empty() || !recipes_->IsRecipeIdentifierValid(enablerRecipe_)) return Enable();
  RecipeAccessor& recipe = recipes_->Get(enablerRecipe_);
  if (recipe.IsUnlocked()) return Enable();
  listening_ += recipe.RegisterToUnlockHappened([this](auto&) { Enable(); });
}

bool MissionSystem::IsEnabled() const {
  return accessor_.MissionsEnabled();
}

void MissionSystem::Enable() {
  if (IsEnabled()) return;
  accessor_.SetMissionsEnabled(true);
  if (!RegisterMissionsInPersistence()) {
    repair_.FixMissionIfBroken();
    RegisterMissionsInPersistence();
  }
  listening_ += signals_.on<MissionSkeletonCompleted>([this](auto& data) { OnMissionSkeletonComplete(data); });
  listening_ += signals_.on<MissionGroupCompleted>([this](auto& data) { OnMissionGroupComplete(data.GroupId); });
  listening_ += signals_.on<StarLevelUpEvent>([this](auto& data) { OpenStarChest(data.PreviousLevel - 1); });
  try {
    ResumeGroup();
  } catch (const std::exception&) {
    logger_.E("The missions cannot go on", {}, std::current_exception());
  }
  signals_.fire(MissionSystemEnabled{});
}

bool MissionSystem::RegisterMissionsInPersistence() {
  bool areAllSound = true;
  for (auto& mission : PersistentMissionData::MissionList(record_.Missions())) {
    if (mission->IsSetup()) continue;
    const auto identifier = MissionIdentifier::FromString(mission->Identifier());
    try {
      missions_.RegisterMission(mission, identifier);
    } catch (const ControllerException&) {
      logger_.E("The saved mission {0} is dropped", {identifier.ToString()}, std::current_exception());
      missions_.RemoveMission(identifier);
      areAllSound = false;
    }
  }
  return areAllSound;
}

void MissionSystem::ResumeGroup() {
  const int groupId = std::max(record_.activeGroup, 0);
  const MissionGroup* group = FindGroup(record_, groupId);
  if (!group) {
    const bool hasPlayedAllGroups = record_.activeGroup < 0 && accessor_.CompletedMissionCount() > 0;
    if (hasPlayedAllGroups || groupId >= settings_.groupCount) return;
    progression_.GenerateGroupWithId(groupId);
    return progression_.SetActiveGroup(groupId);
  }
  for (int i = 0; i < int(group->missions.size()); ++i) {
    const MissionSkeleton& slot = group->missions[std::size_t(i)];
    if (!slot.isComplete) continue;
    if (IsLastGroup(settings_, groupId))
      progression_.RegenerateMission(groupId, i);
    else if (auto mission = FindLive(record_, slot.missionIdentifier))
      mission->AttemptComplete();
  }
  if (IsLastGroup(settings_, groupId)) WidenGroup(*group, accessor_.CompletedMissionCount());
}

// Claims

void MissionSystem::OnMissionSkeletonComplete(const MissionSkeletonCompleted& data) {
  const MissionGroup* group = FindGroup(record_, data.GroupId);
  const int missionId = group ? IndexOfSlot(*group, data.MissionId.ToString()) : -1;
  if (missionId < 0)
    throw AccessorException(
        *this, "Mission " + data.MissionId.ToString() + " can't be found at group " + toText(data.GroupId));

  // Paid first: whoever hears of the next world may save at once.
  Pay(group->missions[std::size_t(missionId)].reward, data);
  const int completed = accessor_.CompletedMissionCount();
  if (completed == accessor_.UnlockNextWorldMissionAmount()) signals_.fire(WorldUnlockMissionCompleted{});
  if (!IsLastGroup(settings_, data.GroupId))
    return signals_.fire(MissionCompletedWithoutRegeneration{data.GroupId, missionId});

  if (completed == accessor_.TotalNumOfOverridenMissions()) signals_.fireAbstract(LastMissionComplete{});
  progression_.RegenerateMission(data.GroupId, missionId);
  WidenGroup(*group, completed);
}

void MissionSystem::Pay(const CurrencyValue& reward, const MissionSkeletonCompleted& data) {
  rewards_.ApplyReward(Reward().Regenerate(clock_).AddCurrency(reward));
  signals_.fire(MissionInfoAnalyticsEvent{"Progression_Mission_Info", data.MissionId.ToString(), 1, data.GroupId, -1,
                                          AnalyticsText(reward)});
}

void MissionSystem::WidenGroup(const MissionGroup& group, int completed) {
  if (!accessor_.HasOverridenSimultaneousMissionCountAfter(completed)) return;
  int before = int(group.missions.size());
  if (accessor_.HasOverridenSimultaneousMissionCountBefore(completed))
    before = std::max(before, accessor_.GetLatestOverridenSimultaneousMissionCountBefore(completed));
  for (int index = before; index < accessor_.GetOverridenSimultaneousMissionCountAfter(completed); ++index)
    progression_.GenerateAndAppendMissionToGroup(group.groupId, index);
}

void MissionSystem::OnMissionGroupComplete(int groupId) {
  // At once: the queue of rewards stands still behind the list, which is where groups are claimed.
  if (const MissionGroup* group = FindGroup(record_, groupId))
    rewards_.ApplyReward(Reward(group->groupReward).Regenerate(clock_));
  progression_.GenerateNextGroup();
}

void MissionSystem::OpenStarChest(int starIndex) {
  const auto& chests = rewardAccessor_.StarLevelUpReward();
  if (std::size_t(starIndex) < chests.size())
    rewards_.ApplyReward(Reward(chests[std::size_t(starIndex)]).Regenerate(clock_));
}

}  // namespace ladle::world
