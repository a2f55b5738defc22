/*
 * Turns the distance that a product has travelled into a pose. The constructor measures the legs
 * from the start pose, and At() works out the whole pose afresh on each call, so no error of
 * position builds up.
 */
#include "game/production/lines/belt_route.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>

#include <glm/gtc/quaternion.hpp>

namespace ladle::world {

constexpr float quarter = std::numbers::pi_v<float> / 2;

BeltRoute::BeltRoute(const Pose& start, const glm::vec3& pivot, ProductlineBranchDirection direction,
                     const glm::vec3& end)
    : start_(start), side_(direction == ProductlineBranchDirection::Right ? 1 : -1) {
  forward_ = start.rotation * glm::vec3(0, 0, 1);
  inward_ = start.rotation * glm::vec3(side_, 0, 0);
  radius_ = std::max(glm::dot(pivot - start.position, inward_), 0.f);
  first_ = std::max(glm::dot(pivot - start.position, forward_), 0.f);
  turn_ = radius_ * quarter;
  last_ = std::max(glm::dot(end - start.position, inward_) - radius_, 0.f);
}

Pose BeltRoute::At(float travelled) const {
  Pose pose = start_;
  pose.position += forward_ * std::min(travelled, first_);
  if (travelled <= first_) return pose;

  // With a radius of zero the turn has no length, and the share is 1 without a division by zero.
  const float share = travelled < TurnEnds() ? (travelled - first_) / turn_ : 1;
  // Distance still counts along the full arc: with a radius of 2 and a lane change of 0.5, the
  // turn ends 1.5 beyond the first leg.
  const float angle = share * quarter, radius = radius_ - laneChange_ * share;
  const float beyond = std::clamp(travelled - TurnEnds(), 0.f, last_);
  pose.position += forward_ * (radius * std::sin(angle)) + inward_ * (radius_ - radius * std::cos(angle) + beyond);
  pose.rotation = glm::angleAxis(side_ * angle, glm::vec3(0, 1, 0)) * start_.rotation;
  return pose;
}

}  // namespace ladle::world
