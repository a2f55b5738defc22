/*
 * Writes the inspector's part of the save. The setters overwrite what was there without checks, so
 * callers decide what is valid; the popup flag can be set here but not cleared.
 */
#include "game/economy/visitors/inspector_controller.hpp"

#include "game/data/persistent_state_data.hpp"

namespace ladle::world {

InspectorController::InspectorController(PersistentStateData& state) : state_(state) {}

void InspectorController::SetFineAmount(const CurrencyValue& amount) {
  state_.persistentInspectorData.fine = amount;
}
void InspectorController::SetInspectingStatus(bool inspecting) {
  state_.persistentInspectorData.inspecting = inspecting;
}
void InspectorController::FirstPopupHappened() {
  state_.firstInspectorPopupHappened = true;
}

}  // namespace ladle::world
