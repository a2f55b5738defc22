#pragma once
#include <limits>
#include <optional>
#include <vector>

#include <glm/vec3.hpp>

#include "kernel/event.hpp"

namespace ladle {

class PathGrid;

/// Whom a follower moves: usually an object in a scene. Yaw is in degrees, clockwise from above, 0 looks along z.
class Walker {
 public:
  virtual glm::vec3 position() const = 0;
  virtual float yaw() const = 0;
  virtual void setPlace(const glm::vec3& position, float yaw) = 0;

 protected:
  ~Walker() = default;
};

/// Walks somebody along the ground to a destination, and finds a new way whenever the ground changed, the destination
/// moved, or somebody else moved the walker. The last step lands exactly on the way's end.
class PathFollower {
 public:
  explicit PathFollower(Walker& walker) : walker_(walker) {}

  /// The ground to walk on; without one, as before its first scan, people stand still. It must outlive its use here.
  void setGrid(const PathGrid* grid);
  void setDestination(const glm::vec3& destination);
  const std::optional<glm::vec3>& destination() const { return destination_; }

  /// Units and degrees per second.
  float speed() const { return speed_; }
  void setSpeed(float speed) { speed_ = speed; }
  float rotationSpeed() const { return rotationSpeed_; }
  void setRotationSpeed(float speed) { rotationSpeed_ = speed; }

  /// One that is disabled or cannot move stands still and reports nothing. Enabling finds a new way.
  bool isEnabled() const { return isEnabled_; }
  void setEnabled(bool enabled);
  bool canMove() const { return canMove_; }
  void setCanMove(bool can) { canMove_ = can; }

  /// Call it each frame. Reports come last, so a listener may do anything, also destroy the follower.
  void advance(double delta);
  /// Finds the way now rather than in the next step, so that remaining() is right at once.
  void search();
  /// Puts the walker elsewhere; the destination stays.
  void teleport(const glm::vec3& position);
  /// Length of the way that is left, endless while there is none.
  float remaining() const { return remaining_; }

  /// If it needs to reach the destination, it reports `reached` once at the end of each way. While nobody sends it
  /// elsewhere, it looks for a new way every half second: the end may have been short of the destination.
  void setNeedsToReachDestination(bool needs) { needsToReach_ = needs; }
  Event<> reached;

  /// If it need not, it reports `cameClose` when at most this much of the way is left. That leaves a mark on it, and it
  /// reports again only after the mark was taken away.
  static constexpr float closeLength = 1;
  void clearCloseToDestination() { isClose_ = false; }
  Event<> cameClose;

 private:
  static constexpr float endless = std::numeric_limits<float>::infinity();

  void forgetWay();
  void step(glm::vec3 position, float delta);
  void report();

  Walker& walker_;
  const PathGrid* grid_ = nullptr;
  std::optional<glm::vec3> destination_;
  float speed_ = 3, rotationSpeed_ = 360;
  bool isEnabled_ = true, canMove_ = true;
  bool needsToReach_ = true, isEndReported_ = false, isClose_ = false;

  std::vector<glm::vec3> way_;
  std::size_t next_ = 0;  // the point of the way that is walked to
  float beyond_ = 0;      // length of the way after that point
  float remaining_ = endless;
  std::optional<float> facing_;  // his yaw, once he has turned towards the next point
  int version_ = -1;             // of the ground that the way was found on; -1 when there is none
  glm::vec3 left_{0};            // where the last step left the walker
  double stood_ = 0;             // seconds at the end of the way
};

}  // namespace ladle
