#pragma once
#include "engine/space/space.hpp"
#include "game/production/lines/pieces/branch_data.hpp"

namespace ladle::world {

/// The way of one product: straight on until it is level with the pivot, a quarter circle round that, and straight on
/// until it is level with the end point. It stays at the height at which it began.
class BeltRoute {
 public:
  BeltRoute() = default;
  BeltRoute(const Pose& start, const glm::vec3& pivot, ProductlineBranchDirection direction, const glm::vec3& end);

  float TurnBegins() const { return first_; }
  float TurnEnds() const { return first_ + turn_; }
  float Length() const { return first_ + turn_ + last_; }

  /// Onto a lane that lies so much nearer to the pivot: bit by bit in the turn, and wholly after it. It takes no
  /// longer.
  void ChangeLane(float distance) { laneChange_ = distance; }
  Pose At(float travelled) const;

 private:
  Pose start_;
  glm::vec3 forward_{0}, inward_{0};  // at the start
  float side_ = 1, radius_ = 0, laneChange_ = 0;
  float first_ = 0, turn_ = 0, last_ = 0;  // the lengths of its legs
};

}  // namespace ladle::world
