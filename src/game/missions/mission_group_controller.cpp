/*
 * Changes mission groups and their slots in the saved record, and fires a signal for what changed.
 * Methods find the group by id and the slot by its place through two helpers, which throw before
 * anything is altered. A slot is created empty, linked to a mission, completed, and at last
 * unlinked or removed; a group can be completed once its slots are. Removing a single slot is put
 * off to the end of the frame, because it shifts the places of those behind it.
 */
#include "game/missions/mission_group_controller.hpp"

#include "foundation/logging/logger.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/missions/mission_lookup.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/exceptions.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

static MissionSkeleton NewSlot(int groupId, const MissionSkeleton& like) {
  return {groupId, "", false, like.reward, like.remainingShuffle, like.shuffleAlgorithm};
}

MissionGroupController::MissionGroupController(PersistentStateData& state, SignalBus& signals,
                                               zeph::IZephLogger& logger)
    : record_(state.persistentMissionData), signals_(signals), logger_(logger) {}

// The complaint is followed directly by the id, so its text has to end with a space.
MissionGroup& MissionGroupController::Group(int groupId, const char* complaint) {
  if (auto* group = FindGroup(record_, groupId)) return *group;
  throw ControllerException(*this, complaint + toText(groupId));
}

std::shared_ptr<MissionSkeleton> MissionGroupController::Slot(MissionGroup& group, int missionId) {
  // The cast turns a negative place into a huge number, so this one comparison refuses both -1 and
  // a place past the end. The shared pointer keeps the slot alive for callers that fire signals or
  // wait before they are done with it.
  if (std::size_t(missionId) < group.missions.size()) return group.missions.Share(std::size_t(missionId));
  throw ControllerException(*this, "Attempted to access invalid missionSkeleton: group " + toText(group.groupId) +
                                       "/missionSkeleton " + toText(missionId));
}

// Groups

bool MissionGroupController::MissionGroupExists(int groupId) const {
  return FindGroup(record_, groupId);
}

void MissionGroupController::CreateMissionGroup(int groupId, const Reward& groupReward) {
  MissionGroup& group = record_.generatedMissionGroups.Add();
  group.groupId = groupId;
  // One by one: a copy of the reward would share its amounts with the content.
  for (auto& value : groupReward.currencyReward) group.groupReward.AddCurrency(value);
  signals_.fireAbstract(MissionGroupCreated{groupId});
}

void MissionGroupController::CompleteGroup(int groupId) {
  MissionGroup& group = Group(groupId);
  if (!AreAllSlotsComplete(group))
    throw ControllerException(*this,
                              "Can't complete a group until all of its missions are completed. Id: " + toText(groupId));
  // A second completion only logs a warning: MissionGroupCompleted is not fired again, so whoever
  // acts on it does so once.
  if (std::exchange(group.isComplete, true))
    return logger_.W("Attempted to complete a group which was already complete. {0}", {groupId});
  signals_.fireAbstract(MissionGroupCompleted{groupId});
}

void MissionGroupController::UnlinkGroup(int groupId, const CleanUp& cleanUp) {
  // The group is looked up on each pass, since the clean-up and the signals run foreign code in
  // between. Unlinking leaves the slots in place, so the index stays right.
  for (int i = 0; i < int(Group(groupId).missions.size()); ++i) UnlinkSkeleton(groupId, i, cleanUp);
}

void MissionGroupController::RemoveMissionGroup(int groupId) {
  MissionGroup* group = FindGroup(record_, groupId);
  if (!group)
    throw ControllerException(*this, "Attempted to remove a missionSkeleton with id " + toText(groupId) +
                                         " but no such missionSkeleton was found in persistent data.");
  // Counted before the removal, as the group cannot be read after it. Listeners find the group
  // already gone: for three slots they hear of places 2, 1 and 0, and then of the group. Nothing
  // is unlinked here, so UnlinkGroup has to run before this if the missions are to be let go.
  const int slots = int(group->missions.size());
  record_.generatedMissionGroups.Remove(*group);
  for (int i = slots - 1; i >= 0; --i) signals_.fire(MissionSkeletonRemoved{groupId, i});
  signals_.fire(MissionGroupRemoved{groupId});
}

// Slots

bool MissionGroupController::MissionSkeletonExists(int groupId, int missionId) const {
  auto* group = FindGroup(record_, groupId);
  return group && std::size_t(missionId) < group->missions.size();
}

int MissionGroupController::CreateMissionSkeleton(int groupId, const MissionSkeleton& like) {
  auto& slots = Group(groupId, "Attempted to create a missionSkeleton under an invalid group id: ").missions;
  // The size before adding is the place of the new slot: with two slots there, the new one is 2.
  const int missionId = int(slots.size());
  slots.Add(NewSlot(groupId, like));
  signals_.fireAbstract(MissionSkeletonCreated{groupId, missionId});
  return missionId;
}

void MissionGroupController::ReplaceMissionSkeleton(int groupId, int missionId, const MissionSkeleton& like) {
  auto slot = Slot(Group(groupId, "Attempted to replace a missionSkeleton under an invalid group id: "), missionId);
  // Fired while the old content is still in the slot, so listeners can read what goes. The slot is
  // then overwritten where it stands, and no other slot changes its place.
  signals_.fire(MissionSkeletonRemoved{groupId, missionId});
  *slot = NewSlot(groupId, like);
  signals_.fireAbstract(MissionSkeletonCreated{groupId, missionId});
}

void MissionGroupController::LinkMissionToSkeleton(int groupId, int missionId, const MissionIdentifier& identifier) {
  Slot(Group(groupId), missionId)->missionIdentifier = identifier.ToString();
  signals_.fire(MissionSkeletonLinked{groupId, missionId, identifier});
}

void MissionGroupController::UnlinkSkeleton(int groupId, int missionId, const CleanUp& cleanUp) {
  auto slot = Slot(Group(groupId), missionId);
  // A slot without a mission is passed over silently, so unlinking twice does no harm. The
  // clean-up runs while the identifier is still in the slot, and the exchange then empties it but
  // keeps the old value for the signal.
  if (slot->missionIdentifier.empty()) return;
  if (cleanUp) cleanUp(*slot);
  auto identifier = MissionIdentifier::FromString(std::exchange(slot->missionIdentifier, {}));
  signals_.fire(MissionSkeletonUnlinked{groupId, missionId, identifier});
}

void MissionGroupController::CompleteMissionSkeleton(int groupId, int missionId) {
  MissionGroup& group = Group(groupId);
  auto slot = Slot(group, missionId);
  const std::string address = toText(groupId) + "/" + toText(missionId);
  if (slot->missionIdentifier.empty())
    throw ControllerException(*this, "Cant complete a mission skeleton which is unlinked. " + address);
  if (std::exchange(slot->isComplete, true))
    return logger_.W("Attempted to complete a mission which was already complete. {0}", {address});
  // The slot is marked before this check, so the last argument tells whether this very completion
  // finished the group: true for the third of three slots when the other two were complete.
  signals_.fireAbstract(MissionSkeletonCompleted{groupId, MissionIdentifier::FromString(slot->missionIdentifier),
                                                 AreAllSlotsComplete(group)});
}

void MissionGroupController::RemoveMissionSkeleton(int groupId, int missionId) {
  MissionGroup& group = Group(groupId, "Attempted to remove a missionSkeleton under an invalid group id: ");
  // The group and the place are checked now, so a wrong address throws at once to the caller and
  // not later in the task.
  ChangeMissionAddress(groupId, Slot(group, missionId)).forget();
}

// Takes the slot itself and not its place, because places can shift before the frame ends. If 1
// and 2 are removed in one frame, the slot from 2 stands at 1 when its turn comes, and is still
// found. The pointer is taken by value so that the slot lives through the wait.
Task<> MissionGroupController::ChangeMissionAddress(int groupId, std::shared_ptr<MissionSkeleton> slot) {
  co_await endOfFrame();
  // Others may have gone in this frame, or the whole group.
  MissionGroup* group = FindGroup(record_, groupId);
  if (!group) co_return;
  auto& slots = group->missions;
  int place = 0;
  while (place < int(slots.size()) && &slots[std::size_t(place)] != slot.get()) ++place;
  // The slot is already gone, for instance because its removal was asked for twice.
  if (place == int(slots.size())) co_return;

  // Unlinked before it is taken out, so the signal names a place that still holds this slot.
  UnlinkSkeleton(groupId, place, nullptr);
  slots.Remove(*slot);
  const int left = int(slots.size());
  signals_.fire(MissionSkeletonRemoved{groupId, place});
  // Each later slot moves up by one. When place 1 of four goes, three are left, and the signals
  // say 2 to 1 and 3 to 2, with false at the end because three is odd.
  for (int i = place; i < left; ++i) signals_.fire(MissionAddressChanged{groupId, i + 1, groupId, i, left % 2 == 0});
}

}  // namespace ladle::world
