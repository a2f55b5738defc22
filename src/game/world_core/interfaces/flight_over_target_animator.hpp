#pragma once

namespace ladle::world {

/// A counter on the screen that things fly to.
class FlightOverTargetAnimator {
 public:
  virtual ~FlightOverTargetAnimator() = default;
  /// Something is being paid from it, bit by bit.
  virtual void OnPayInterval() = 0;
};

}  // namespace ladle::world
