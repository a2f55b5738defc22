#pragma once
#include <string>

#include "game/data/values/currency_value.hpp"
#include "game/world_core/events/screen_events.hpp"

namespace ladle::world::inline ui {

/// What the unlock popup offers.
struct UnlockPopupCanvasData {
  world::UnlockableType UnlockableType{};
  std::string UnlockableIdentifier;  // of a line
  int UnlockableIndex = 0;
  CurrencyValue UnlockableCost;
  std::string OpenType{};
};

}  // namespace ladle::world::inline ui
