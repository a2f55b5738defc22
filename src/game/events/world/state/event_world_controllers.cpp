/*
 * Writes the saved records of event worlds and tells the rest of the game through the signal bus.
 * A call finds the world's record, and for the pass also the place of the threshold in it, then
 * changes the record in place and last of all fires its signal. The visited flag and the mission
 * notes are stored without a signal. Both controllers work on the same records of the same save.
 */
#include "game/events/world/state/event_world_controllers.hpp"

#include "game/data/persistent_universe_state_data.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline controllers {

EventWorldMissingWorldIdException::EventWorldMissingWorldIdException(const std::string& worldId,
                                                                     const std::string& dataName)
    : std::runtime_error("Couldn't find World " + worldId + " at Data: " + dataName) {}

EventWorldMissingThresholdException::EventWorldMissingThresholdException(const std::string& worldId, int threshold)
    : std::runtime_error("Couldn't find threshold " + toText(threshold) + " at World " + worldId) {}

// The cycle

PersistentEventWorldData& EventWorldController::Record(const std::string& worldId) const {
  if (auto record = universeState_.persistentEventWorldData.Find(worldId)) return *record;
  throw EventWorldMissingWorldIdException(worldId, "eventWorldState");
}

void EventWorldController::ChangeEventWorldState(const std::string& worldId, EventWorldState state,
                                                 const std::string& triggerId) {
  // This is a reference into the save itself, so the assignments below need no writing back.
  PersistentEventWorldData& record = Record(worldId);
  record.state = state;
  record.triggerId = triggerId;
  // Going back to Idle leaves both flags alone, so the end of a cycle does not undo what its start
  // has noted.
  if (state != EventWorldState::Idle) {
    universeState_.shouldTriggerInitialEventDueToGameUpdate = false;
    universeState_.eventWorldTriggerStartedBefore = true;
  }
  // Fired after the record is written, so that a listener who reads the save finds the new state
  // there.
  signals_.fire(EventWorldStateChangedEvent{worldId, state, triggerId});
}

void EventWorldController::SetIsEventVisited(bool visited, const std::string& worldId) {
  Record(worldId).isEventVisited = visited;
}

bool EventWorldController::GetIsEventVisited(const std::string& worldId) const {
  return Record(worldId).isEventVisited;
}

// The pass

static std::size_t PlaceOf(int threshold, const PersistentEventWorldData& record) {
  // Gives the index of the first entry with this value: with thresholds of 100, 250 and 500, a
  // search for 250 gives 1. The signals carry both, the place and the value.
  for (std::size_t place = 0; place < record.thresholds.size(); ++place)
    if (record.thresholds[place].threshold == threshold) return place;
  throw EventWorldMissingThresholdException(record.worldIdentifier, threshold);
}

PersistentEventWorldData& EventWorldPassController::Record(const std::string& worldId) const {
  if (auto record = universeState_.persistentEventWorldData.Find(worldId)) return *record;
  throw EventWorldMissingWorldIdException(worldId, "PersistentEventWorldPassData");
}

void EventWorldPassController::ClaimReward(const std::string& worldId, int threshold, EventPassRewardGroup group) {
  PersistentEventWorldData& record = Record(worldId);
  const std::size_t place = PlaceOf(threshold, record);
  // The two rewards of a threshold have separate flags, so claiming the free one leaves that of
  // the pass open.
  if (group == EventPassRewardGroup::Free) record.thresholds[place].freeRewardIsClaimed = true;
  if (group == EventPassRewardGroup::Pass) record.thresholds[place].passRewardIsClaimed = true;
  signals_.fire(EventPassRewardClaimedEvent{worldId, int(place), threshold, group});
}

void EventWorldPassController::UnlockThreshold(const std::string& worldId, int threshold) {
  PersistentEventWorldData& record = Record(worldId);
  const std::size_t place = PlaceOf(threshold, record);
  record.thresholds[place].thresholdSurpassed = true;
  signals_.fire(EventPassThresholdSurpassedEvent{worldId, int(place), threshold});
}

void EventWorldPassController::NoteMissions(const std::string& worldId, int reached,
                                            std::vector<CurrencyValue> prizes) {
  PersistentEventWorldData& record = Record(worldId);
  // Prizes in a currency that the save does not have are dropped before anything is stored.
  std::erase_if(prizes,
                [this](auto& prize) { return !universeState_.persistentCurrencyData.Find(prize.Identifier()); });
  // Both values replace the earlier ones: the count is a total and not an increase.
  record.missionsReached = reached;
  record.missionPrizes = std::move(prizes);
}

void EventWorldPassController::ActivateEventPass(const std::string& worldId) {
  Record(worldId).passIsPurchased = true;
  signals_.fire(EventPassPurchasedEvent{worldId});
}

}  // namespace ladle::world::inline controllers
