/*
 * Shows missions to the rest of the game as accessors, one for each mission, made on demand and
 * kept under the mission's identifier. An accessor joins two sources: the saved slot, whose
 * completion flag outranks everything, and the live mission, whose events it passes on to its own
 * listeners. Claims go to the controllers and questions about the whole world to the mission
 * system. When a mission is unlinked from its slot its accessor leaves the cache, so the next
 * request builds a new one.
 */
#include "game/missions/mission_accessor.hpp"

#include "foundation/localisation/localization_utils.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/missions/kinds/quor_mission.hpp"
#include "game/missions/mission_controller.hpp"
#include "game/missions/mission_lookup.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/missions/quor_mission_controller.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/exceptions.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world {

// The group, the slot and the live mission are used without a check, so the address must be valid;
// MissionContextAccessor::Get makes sure of that before it calls the factory. The signature
// mission is the first one of the last group.
MissionAccessor::MissionAccessor(MissionAddress address, const MissionData& missionData,
                                 const PersistentStateData& state, QuorMissionController& controller,
                                 const IVisualAccessor& visuals, const zeph::LocalizationUtils& texts)
    : address_(address),
      record_(state.persistentMissionData),
      slot_(FindGroup(record_, address.GroupId)->missions[std::size_t(address.MissionId)]),
      mission_(FindLive(record_, slot_.missionIdentifier)),
      isSignatureMission_(IsLastGroup(missionData.missionSystemSettings, address.GroupId) && address.MissionId == 0),
      controller_(controller),
      visuals_(visuals),
      texts_(texts) {
  // Listeners get Progress() and not the raw event, so they see the same full bar as a caller who
  // asks. The handlers capture this, which is why their subscriptions are kept in listening_.
  listening_ += mission_->ProgressChanged.add([this](auto&) { progressListeners_(Progress()); });
  listening_ += mission_->GoalReached.add([this](auto&) { goalReachedListeners_(true); });
  listening_ += mission_->CompletedEvent.add([this](auto&) { completeListeners_(true); });
}

// Finds the mission's place by its identifier, as the place may have changed since the accessor
// was made, and stores it in the address. When the group or the mission is no longer there, the
// last known place is returned.
int MissionAccessor::CurrentMissionId() const {
  const MissionGroup* group = FindGroup(record_, address_.GroupId);
  const int place = group ? IndexOfSlot(*group, slot_.missionIdentifier) : -1;
  if (place >= 0) address_.MissionId = place;
  return address_.MissionId;
}

float MissionAccessor::Progress() const {
  // A goal once achieved reads as exactly 1, whatever the live mission still reports.
  return IsGoalAchieved() ? 1 : mission_->Progress();
}

SegmentedProgress MissionAccessor::GetSegmentedProgress() const {
  SegmentedProgress progress = mission_->GetSegmentedProgress();
  // Keeps the steps of the bar in line with Progress() when only the slot knows that the mission
  // is complete.
  if (IsGoalAchieved()) progress.value = progress.max;
  return progress;
}

std::string MissionAccessor::ProgressText() const {
  if (IsGoalAchieved()) return MaxProgressText();
  // The type of the goal has to be asked first, because the handle is fetched by type. The value
  // comes from the handle, as the common base class has no CurrentValue of its own.
  if (mission_->GetGoalType() == zeph::GoalType::Int) return toText(mission_->GetGoalHandle<int>().CurrentValue());
  return mission_->GetGoalHandle<zeph::BigNum>().CurrentValue().GetReadableName();
}

std::string MissionAccessor::MaxProgressText() const {
  return mission_->GetAmountField();
}

bool MissionAccessor::IsGoalAchieved() const {
  return slot_.isComplete || mission_->IsGoalAchieved();
}

bool MissionAccessor::IsRewardClaimed() const {
  // A goal can be achieved while its reward is still waiting: here the live mission is asked
  // whether it is complete, not whether it has reached its goal.
  return slot_.isComplete || mission_->IsComplete();
}

bool MissionAccessor::AttemptComplete() {
  // Completing may unlink the mission, and the cache then drops its pointer to this accessor.
  // Without a pointer of its own the object could be destroyed in the middle of this call.
  auto self = shared_from_this();  // the slot may be given away
  CurrentMissionId();              // so it remembers which that was
  return controller_.AttemptCompleteMission(world::MissionIdentifier::FromString(slot_.missionIdentifier));
}

// The member pointer picks which key of the visual data to use, so the short and the detailed text
// share one path. Translation comes before the placeholders are filled, which lets each language
// put them where it needs them.
std::string MissionAccessor::Text(std::string MissionVisualData::* key) const {
  const MissionVisualData* looks = visuals_.GetMissionVisualData(mission_->Kind());
  if (!looks) return "Invalid mission text";
  return mission_->GenerateMissionText(texts_.GetTranslation(missionTable, looks->*key));
}

std::string MissionAccessor::GenerateMissionText() const {
  return Text(&MissionVisualData::text);
}

std::string MissionAccessor::GenerateDetailedMissionDescription() const {
  return Text(&MissionVisualData::detailedDescription);
}

std::string MissionAccessor::GetSliderIcon() const {
  return mission_->GetSliderIcon();
}

std::string MissionAccessor::GetMissionIconAddress() const {
  return mission_->GetMissionIcon();
}

// All of them

MissionContextAccessor::MissionContextAccessor(const PersistentStateData& state,
                                               Factory<MissionAccessor, MissionAddress> make,
                                               MissionSystemAccessor& system, MissionController& controller,
                                               EconomyContextAccessor& economy, SignalBus& signals)
    : record_(state.persistentMissionData), make_(make), system_(system), controller_(controller), economy_(economy) {
  // The entry is erased under the identifier that Get uses as its key. Whoever still holds the old
  // accessor keeps it alive.
  listening_ = signals.on<MissionSkeletonUnlinked>(
      [this](const MissionSkeletonUnlinked& slot) { generatedAccessors_.erase(slot.UnlinkedMissionId.ToString()); });
}

bool MissionContextAccessor::IsMissionValid(int groupId, int missionId) const {
  const MissionGroup* group = FindGroup(record_, groupId);
  // A negative number turns into a huge one as size_t, so this single comparison also refuses the
  // -1 that stands for a mission not found.
  if (!group || std::size_t(missionId) >= group->missions.size()) return false;
  auto mission = FindLive(record_, group->missions[std::size_t(missionId)].missionIdentifier);
  // A slot alone is not enough: its mission must be live and set up before an accessor may be
  // built on it.
  return mission && mission->IsSetup();
}

std::shared_ptr<MissionAccessor> MissionContextAccessor::Get(int groupId, int missionId) {
  if (!IsMissionValid(groupId, missionId))
    throw AccessorException(*this, "Invalid mission: group " + toText(groupId) + " , mission " + toText(missionId));
  const std::string& identifier = FindGroup(record_, groupId)->missions[std::size_t(missionId)].missionIdentifier;
  // The lookup leaves an empty pointer for a new identifier. Should the factory throw, that empty
  // entry stays and the next call simply tries again.
  auto& accessor = generatedAccessors_[identifier];
  if (!accessor) accessor = make_({groupId, missionId});
  return accessor;
}

// Searches the active group only. A missing group or an unknown identifier becomes place -1, which
// ends in the exception of the other Get.
std::shared_ptr<MissionAccessor> MissionContextAccessor::Get(const std::string& missionIdentifier) {
  const MissionGroup* group = FindGroup(record_, record_.activeGroup);
  return Get(record_.activeGroup, group ? IndexOfSlot(*group, missionIdentifier) : -1);
}

bool MissionContextAccessor::IsAllMissionsCompleted() const {
  return system_.IsAllMissionsCompleted();
}

Reward MissionContextAccessor::MissionCompleteReward() const {
  return system_.CurrentWorldCompleteReward();
}

bool MissionContextAccessor::IsWorldCompleteRewardClaimed() const {
  return system_.IsWorldCompleteRewardClaimed();
}

bool MissionContextAccessor::ClaimWorldCompleteReward() {
  // Taking comes before paying, so when the system refuses, nothing is added to the balance.
  if (!system_.TakeWorldCompleteReward()) return false;
  const Reward reward = MissionCompleteReward();
  // The first currency entry is the one paid out. A reward without currency still counts as
  // claimed and returns true.
  if (!reward.currencyReward.empty())
    economy_.Get(reward.currencyReward[0].Identifier()).AddCurrency(reward.currencyReward[0].Amount());
  return true;
}

void MissionContextAccessor::DebugSetGoalReached() {
  controller_.DebugCompleteActiveMission();
}

}  // namespace ladle::world
