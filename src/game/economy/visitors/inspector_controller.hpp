/*
 * Declares the writer for the inspector's saved state, which lets InspectorAccessor itself hold
 * the save as const.
 */
#pragma once

#include "game/data/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

class InspectorController final {
 public:
  INJECTED(InspectorController, (PersistentStateData & state));
  void SetFineAmount(const CurrencyValue& amount);
  void SetInspectingStatus(bool inspecting);
  void FirstPopupHappened();

 private:
  PersistentStateData& state_;
};

}  // namespace ladle::world::inline controllers
