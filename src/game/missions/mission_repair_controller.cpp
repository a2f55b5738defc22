#include "game/missions/mission_repair_controller.hpp"

#include "foundation/errors/errors.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/missions/kinds/quor_mission.hpp"
#include "game/missions/mission_controller.hpp"
#include "game/missions/mission_lookup.hpp"
#include "game/world_core/events/mission_identifier.hpp"
#include "game/world_core/world_order.hpp"
#include "kernel/contains.hpp"
#include "kernel/text.hpp"

namespace ladle::world {

/// Replacements are called so, and a number.
static constexpr std::string_view replacementPrefix = "Mission_";

MissionRepairController::MissionRepairController(const MissionData& missionData, const UniverseData& universeData,
                                                 PersistentStateData& state,
                                                 const PersistentUniverseStateData& universeState,
                                                 const universe::IWorldManager& world, Lazy<MissionController> missions,
                                                 zeph::IErrorHandler* errors, zeph::IZephLogger& logger)
    : settings_(missionData.missionSystemSettings),
      universeData_(universeData),
      state_(state),
      record_(state.persistentMissionData),
      universeState_(universeState),
      world_(world),
      missions_(missions),
      errors_(errors),
      logger_(logger),
      premade_(PremadeMissions(settings_)) {}

// Saves of other content

void MissionRepairController::FixData() {
  if (!world_.PortRequired() || record_.Missions().empty() || premade_.empty()) return;
  MissionGroup* group = KeepActiveGroup();
  if (!group) return;
  if (group->groupId >= settings_.groupCount) record_.activeGroup = group->groupId = settings_.groupCount - 1;

  const PremadeMissionGroup* premadeGroup = FindPremadeGroup(settings_, group->groupId);
  for (MissionSkeleton& slot : group->missions) {
    slot.belongingGroup = group->groupId;
    const std::string& identifier = slot.missionIdentifier;
    if (slot.isComplete || identifier.starts_with(replacementPrefix) || FindPremade(settings_, identifier)) continue;
    const PremadeMission* next = premadeGroup ? FirstUnplayed(premadeGroup->missions, record_) : nullptr;
    if (!next) next = FirstUnplayed(settings_.finalMissions, record_);
    if (!next || !AddCopy(*next, next->missionIdentifier)) continue;
    slot.missionIdentifier = next->missionIdentifier;
    slot.reward = next->reward;
  }
  DropStrayMissions(group);
}

void MissionRepairController::CheckVersion() {
  std::string& version = state_.persistentMissionVersionData;
  if (version == SYSTEM_VERSION) return;
  logger_.I("Updating mission system from {0} to v0.02", {version});
  version = SYSTEM_VERSION;
  const bool isFinished = HasOpenedNextWorldEarly();
  missions_->ClearMissionData();
  record_.activeGroup = 0;
  if (!isFinished) return;
  for (auto* mission : premade_) record_.completedMissions.Add(mission->missionIdentifier);
  record_.activeGroup = record_.generatedMissionGroups.Add().groupId = std::max(settings_.groupCount - 1, 0);
}

/// With fewer missions than it takes now.
bool MissionRepairController::HasOpenedNextWorldEarly() const {
  const WorldInfo* next = WorldAfter(universeData_, world_.WorldIdentifier());
  return next && contains(universeState_.unlockedWorlds, next->identifier) &&
         int(record_.completedMissions.Count()) < settings_.unlockWorldMissionAmount;
}

// All saves

void MissionRepairController::Initialize() {
  record_.totalMissionCount = int(premade_.size());
  FixMissionIfBroken();
  if (state_.persistentMissionVersionData.empty()) state_.persistentMissionVersionData = SYSTEM_VERSION;
}

void MissionRepairController::FixMissionIfBroken() {
  if (premade_.empty()) return;
  MissionGroup* group = KeepActiveGroup();
  DropStrayMissions(group);
  if (!group) return;
  for (int i = 0; i < int(group->missions.size()); ++i) FixSlot(*group, i);
  // Those for which nothing could be found, and those that were about to go when the game was saved
  for (std::size_t i = group->missions.size(); i-- > 0;)
    if (group->missions[i].missionIdentifier.empty()) group->missions.Remove(group->missions[i]);
  if (IsLastGroup(settings_, group->groupId)) TopUp(*group);
}

/// A group that is complete has been paid for. Without any other, the MissionSystem makes the one after it.
MissionGroup* MissionRepairController::KeepActiveGroup() {
  auto& groups = record_.generatedMissionGroups;
  if (groups.empty()) return nullptr;
  MissionGroup* active = FindGroup(record_, record_.activeGroup);
  if (!active) active = &groups[groups.size() - 1];
  record_.activeGroup = active->groupId;
  if (active->isComplete) {
    if (++record_.activeGroup >= settings_.groupCount) record_.activeGroup = -1;
    active = FindGroup(record_, record_.activeGroup);
  }
  for (std::size_t i = groups.size(); i-- > 0;)
    if (&groups[i] != active) groups.Remove(groups[i]);
  return active;
}

/// Those without a slot or a name, and the second of two with the same.
void MissionRepairController::DropStrayMissions(const MissionGroup* group) {
  PersistentMissionData::MissionList kept;
  for (auto& mission : record_.Missions()) {
    const std::string& identifier = mission->Identifier();
    if (group && MissionIdentifier::IsValid(identifier) && IndexOfSlot(*group, identifier) >= 0 &&
        FindLive(record_, identifier) == mission)
      kept.push_back(mission);
  }
  record_.Missions() = std::move(kept);
}

void MissionRepairController::FixSlot(MissionGroup& group, int index) {
  MissionSkeleton& slot = group.missions[std::size_t(index)];
  std::string& identifier = slot.missionIdentifier;
  if (identifier.empty() && slot.isComplete && IsLastGroup(settings_, group.groupId)) return;

  if (identifier.empty()) {
    logger_.E("Invalid Mission Caught. ID: {0}", {identifier});
  } else {
    if (IndexOfSlot(group, identifier) == index) {
      if (FindLive(record_, identifier)) return;
      const PremadeMission* premade = FindPremade(settings_, identifier);
      if (premade && AddCopy(*premade, identifier)) return;
    }
    logger_.W("Invalid Mission Caught (copiedMission is null). ID: {0}", {identifier});
  }
  identifier = AddReplacement(index);
  if (identifier.empty()) return;
  slot.belongingGroup = group.groupId;
  slot.reward = premade_.front()->reward;
  slot.remainingShuffle = 0;
}

void MissionRepairController::TopUp(MissionGroup& group) {
  const int completed = int(record_.completedMissions.Count());
  auto& overrides = settings_.missionCountOverrideList;
  if (overrides.empty() || overrides.front().overrideIndex >= completed) return;
  const int wanted = std::min(overrides.front().simultaneousMissionCount, int(premade_.size()) - completed);
  for (int index = int(group.missions.size()); index < wanted; ++index) {
    MissionSkeleton slot = index > 0 ? group.missions[0] : static_cast<const MissionSkeleton&>(*premade_.front());
    slot.belongingGroup = group.groupId;
    slot.isComplete = false;
    slot.missionIdentifier = AddReplacement(index);
    if (slot.missionIdentifier.empty()) return;
    group.missions.Add(slot);
  }
}

bool MissionRepairController::AddCopy(const PremadeMission& premade, const std::string& identifier) {
  auto copy = QuorMissionBase::Read(premade.missionJson);
  if (!copy) return false;
  copy->SetIdentifier(identifier);
  record_.Missions().push_back(copy);
  return true;
}

std::string MissionRepairController::AddReplacement(int index) {
  std::size_t number = std::size_t(index) + premade_.size() + record_.completedMissions.Count();
  std::string identifier;
  do identifier = std::string(replacementPrefix) + toText(number++);
  while (record_.completedMissions.Contains(identifier) || FindLive(record_, identifier));

  for (auto* premade : premade_)
    if (AddCopy(*premade, identifier)) return identifier;
  if (errors_)
    errors_->FromException(
        std::make_exception_ptr(std::runtime_error("MissionController.FixMissionIfBroken: premadeMission is Null")),
        {.crashMessage = "Something went while creating missions",
         .errorCode = 151,
         .worldId = world_.WorldIdentifier()});
  return {};
}

}  // namespace ladle::world
