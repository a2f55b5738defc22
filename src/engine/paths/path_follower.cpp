/*
 * Leads a walker along a way found on a grid and tells when it comes close or arrives. A new grid
 * or destination only forgets the way; the next advance() that may move searches for it. It also
 * searches again when the grid's version changes, when something else moved the walker, or after a
 * while at the end. remaining_ is endless as long as there is no way, which holds back steps and
 * reports.
 */
#include "engine/paths/path_follower.hpp"

#include <algorithm>
#include <cmath>

#include <glm/geometric.hpp>

#include "engine/paths/path_grid.hpp"
#include "engine/space/space.hpp"

namespace ladle {
namespace {

/// Less than this is no way at all.
constexpr float endLength = 0.0001f;
/// An object's place is kept relative to its parent, so it comes back a little different; this much is somebody's
/// doing.
constexpr float push = 0.01f;
constexpr double patience = 0.5;

}  // namespace

void PathFollower::setGrid(const PathGrid* grid) {
  if (grid == grid_) return;
  grid_ = grid;
  forgetWay();
}

void PathFollower::setDestination(const glm::vec3& destination) {
  // Setting the same place again keeps the way, so this may be called each frame.
  if (destination_ == destination) return;
  destination_ = destination;
  forgetWay();
}

void PathFollower::setEnabled(bool enabled) {
  if (enabled && !isEnabled_) forgetWay();
  isEnabled_ = enabled;
}

void PathFollower::teleport(const glm::vec3& position) {
  walker_.setPlace(position, walker_.yaw());
  forgetWay();
}

void PathFollower::forgetWay() {
  version_ = -1;
  facing_.reset();
  remaining_ = endless;
}

void PathFollower::search() {
  forgetWay();
  if (!grid_ || !destination_) return;
  // Noted before the search, so a failed one is not repeated on each advance() while grid and
  // walker stay as they are.
  version_ = grid_->version();
  left_ = walker_.position();
  next_ = 0;
  beyond_ = 0;
  stood_ = 0;
  isEndReported_ = false;
  glm::vec3 end(destination_->x, grid_->centre().y, destination_->z);
  if (glm::distance(glm::vec3(left_.x, end.y, left_.z), end) <= push)
    way_.assign(1, end);  // who sits there does not step down to the ground and back
  else if (!grid_->findPath(left_, *destination_, way_))
    return;
  // beyond_ is the way left after the next point; here, all legs but the first.
  for (std::size_t i = 1; i < way_.size(); ++i) beyond_ += glm::distance(way_[i - 1], way_[i]);
  remaining_ = beyond_ + glm::distance(glm::vec3(left_.x, way_[0].y, left_.z), way_[0]);
}

void PathFollower::advance(double delta) {
  if (!isEnabled_ || !canMove_ || !grid_ || !destination_) return;
  auto position = walker_.position();
  bool isPushed = std::abs(position.x - left_.x) > push || std::abs(position.z - left_.z) > push;
  if (version_ != grid_->version() || isPushed || stood_ >= patience) search();
  if (remaining_ == endless) return;
  if (next_ < way_.size()) {
    step(position, float(delta));
  } else {
    stood_ += delta;
  }
  report();
}

void PathFollower::step(glm::vec3 position, float delta) {
  position.y = way_[0].y;
  auto from = position;
  std::size_t firstLeg = next_;
  // May pass several points at once. A length of 5 on legs of 3 and 4 reaches the first point and
  // goes 2 along the second leg, with 2 remaining.
  for (float length = speed_ * delta; next_ < way_.size();) {
    auto leg = way_[next_] - position;
    float distance = glm::length(leg);
    if (distance > length + endLength) {
      position += leg * (length / distance);
      remaining_ = beyond_ + distance - length;
      break;
    }
    position = way_[next_];
    facing_.reset();
    length = std::max(length - distance, 0.f);
    remaining_ = beyond_;
    if (++next_ < way_.size()) beyond_ -= glm::distance(position, way_[next_]);
  }
  if (next_ == way_.size()) remaining_ = 0;

  float yaw = facing_ ? *facing_ : walker_.yaw();
  if (!facing_ && (position.x != from.x || position.z != from.z)) {
    float most = rotationSpeed_ * delta, turn = turnBetween(yaw, yawOf(position - from));
    yaw += std::clamp(turn, -most, most);
    // Kept only once the turn is complete and no point was passed, as the movement then follows a
    // single leg.
    if (std::abs(turn) <= most && next_ == firstLeg) facing_ = yaw;
  }
  // Any later difference from this place counts as a push.
  left_ = position;
  walker_.setPlace(position, yaw);
}

void PathFollower::report() {
  if (needsToReach_) {
    if (remaining_ >= endLength || isEndReported_) return;
    // Set before the call, so it does not overwrite what a listener starts.
    isEndReported_ = true;
    reached();
  } else if (!isClose_ && remaining_ <= closeLength) {
    isClose_ = true;
    cameClose();
  }
}

}  // namespace ladle
