/*
 * Writes tutorial progress into the save's records and brings those records in line with the
 * content. Attempts and completions both look up their record through RecordOf, which logs an
 * unknown address; nothing is changed or fired then.
 */
#include "game/tutorials/tutorial_controller.hpp"

#include "foundation/logging/logger.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/contains.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

std::shared_ptr<PersistentTutorialData> TutorialController::RecordOf(const std::string& address) {
  auto record = state_.persistentTutorialData.Find(address);
  if (!record) logger_.E("Address: {0} doesn't exist in tutorial state data.", {address});
  return record;
}

void TutorialController::AttemptTutorial(const std::string& address) {
  if (auto record = RecordOf(address)) record->attempted = true;
}

void TutorialController::CompleteTutorial(const std::string& address) {
  auto record = RecordOf(address);
  if (!record) return;
  // Marked before the event fires, so that listeners who ask whether the tutorial is pending
  // already find it complete.
  record->complete = true;
  signals_.fire(TutorialCompleteEvent{address});
}

void TutorialController::SetTriggerData(const std::string& name) {
  if (state_.persistentTutorialTriggerData.empty()) state_.persistentTutorialTriggerData = name;
}

void TutorialController::FixData() {
  auto& addresses = economicData_.tutorials.tutorialAddresses;
  auto& records = state_.persistentTutorialData;
  for (auto& address : addresses)
    if (!records.Find(address)) records.Add().address = address;
  if (addresses.empty()) return;  // they may come back, and would all begin anew
  // Runs backwards, so that a removal does not shift records still to be visited. With a, x, y and
  // only a in the content, y goes first, then x.
  for (std::size_t i = records.size(); i-- > 0;)
    if (!contains(addresses, records[i].address)) records.Remove(*records.Share(i));
}

}  // namespace ladle::world
