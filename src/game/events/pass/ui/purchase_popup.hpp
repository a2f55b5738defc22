#pragma once
#include <string>

#include "game/data/forward.hpp"
#include "game/events/world/state/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"

namespace ladle::world::inline ui {

struct EventPassPurchasePopupData {
  std::string WorldId;
};

/// Opens it over what is open, unless the pass is active.
void RequestPurchasePopup(const QuorEventPassAccessor& pass, IUICanvasManager& canvases,
                          const CanvasUIsAccessor& screens);

/// What stands before the amount of a prize: "×", but nothing for coins.
std::string AmountPrefix(const CurrencyValue& prize, const CurrencyDefinitionAccessor& currencies);

}  // namespace ladle::world::inline ui
