/*
 * Answers questions about the world's tutorials by joining the content's address list with the
 * records in the save. Reads go straight to the shared record, while changes go through the
 * controller, so that a completion also fires its event. Accessors are made on first request and
 * kept for later ones.
 */
#include "game/tutorials/tutorial_accessor.hpp"

#include "foundation/logging/logger.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/tutorials/tutorial_controller.hpp"
#include "kernel/contains.hpp"

namespace ladle::world {

std::string TutorialAccessor::Address() const {
  return record_ ? record_->address : "";
}
bool TutorialAccessor::Attempted() const {
  return record_ && record_->attempted;
}
bool TutorialAccessor::Completed() const {
  return record_ && record_->complete;
}
void TutorialAccessor::TryAttempt() {
  controller_.AttemptTutorial(Address());
}
void TutorialAccessor::TryComplete() {
  controller_.CompleteTutorial(Address());
}

TutorialContextAccessor::TutorialContextAccessor(const EconomicData& economicData, const PersistentStateData& state,
                                                 ITutorialController& controller, zeph::IZephLogger& logger)
    : data_(economicData.tutorials), state_(state), controller_(controller), logger_(logger) {}

const std::string& TutorialContextAccessor::CanvasAddress() const {
  return data_.canvasAddress;
}

bool TutorialContextAccessor::IsTutorialAddressValid(const std::string& address) const {
  // An address that the content lists but that has no record yet becomes valid only once the
  // controller's FixData adds one.
  return contains(data_.tutorialAddresses, address) && state_.persistentTutorialData.Find(address);
}

TutorialAccessor& TutorialContextAccessor::Get(const std::string& address) {
  if (!IsTutorialAddressValid(address))
    logger_.E("Invalid Tutorial identifier : {0}", {address.empty() ? "EMPTY" : address});
  auto record = state_.persistentTutorialData.Find(address);
  // Builds an accessor only for a new address, with the record found now; later calls return that
  // same one. References to it stay good, as a map does not move its entries.
  auto [place, isNew] = generated_.try_emplace(address, record, controller_);
  if (isNew && !record) logger_.E("Unable to find persistent data of tutorial with id: {0}", {address});
  return place->second;
}

bool TutorialContextAccessor::IsPending(const std::string& address) const {
  // The validity check must come first, since Find gives null for an unknown address.
  return IsTutorialAddressValid(address) && !state_.persistentTutorialData.Find(address)->complete;
}

std::vector<std::string> TutorialContextAccessor::GetAllUncompleteTutorialAddresses() const {
  std::vector<std::string> addresses;
  // An address listed twice appears once: a, b, a, all pending, gives a, b.
  for (auto& address : data_.tutorialAddresses)
    if (IsPending(address) && !contains(addresses, address)) addresses.push_back(address);
  return addresses;
}

void TutorialContextAccessor::SetTriggerData(const std::string& name) {
  controller_.SetTriggerData(name);
}

}  // namespace ladle::world
