#pragma once
#include "engine/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/lifetime.hpp"

namespace ladle::world::inline ui {

/// What things can fly to. CurrencyFlightData says where each is.
enum class FlightTargetType {
  SCFlightTarget,
  HCFlightTarget,
  XPFlightTarget,
  PPFlightTarget,
  BTFlightTarget,
  DTFlightTarget,
  DECFlightTarget,
  MANAGERFlightTarget,
};
ENUM(FlightTargetType, SCFlightTarget, HCFlightTarget, XPFlightTarget, PPFlightTarget, BTFlightTarget, DTFlightTarget,
     DECFlightTarget, MANAGERFlightTarget)

/// Where one flight begins and ends instead of its launcher's own places. Those stand in for one that is not given, or
/// gone when the flight's turn comes.
struct FlightEnds {
  Ref<Rectangle> start{}, end{};
};

}  // namespace ladle::world::inline ui
