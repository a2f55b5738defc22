#pragma once
#include "engine/paths/path_follower.hpp"
#include "engine/paths/path_grid.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/phase_list.hpp"
#include "kernel/completion.hpp"
#include "kernel/describe.hpp"

namespace ladle {

/// The floor of a scene, scanned from its still colliders: a part of it. Nobody walks before the first scan.
class Ground {
 public:
  explicit Ground(Scene& scene);
  PathGrid& grid() { return grid_; }

 private:
  PathGrid grid_;
};

/// Walks its object over the scene's ground, after everything else has moved.
class PathWalker final : public Component, private Walker {
 public:
  PathWalker() : follower_(*this) {}

  PathFollower& follower() { return follower_; }
  /// Reached when he stands there; cancelled when he goes elsewhere first, or is no more.
  Completion<> goTo(const glm::vec3& destination);

 private:
  template <class, Phase>
  friend class PhaseList;
  DESCRIBED(PathWalker);
  void created() override;
  void enabled() override;
  void disabled() override;
  void destroyed() override { arrival_.cancel(); }
  void advance(double seconds) { follower_.advance(seconds); }
  glm::vec3 position() const override;
  float yaw() const override;
  void setPlace(const glm::vec3& position, float yaw) override;

  PathFollower follower_;
  float speed_ = 3;
  Completion<> arrival_;
  Subscription reached_;
};

}  // namespace ladle
