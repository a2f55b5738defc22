#pragma once
#include "foundation/numbers/big_num.hpp"
#include "kernel/event.hpp"

namespace ladle::world {

/// A counter on the screen that things fly to.
class IFlightOverTargetAnimator {
 public:
  virtual ~IFlightOverTargetAnimator() = default;
  /// Something is being paid from it, bit by bit.
  virtual void OnPayInterval() = 0;
  /// So much is on its way, in so many pieces. The player has it already.
  virtual Event<zeph::BigNum, int>& FlightStartEvent() = 0;
  /// One of them has landed.
  virtual Event<>& FlightOverEvent() = 0;
};

}  // namespace ladle::world
