#pragma once
#include <memory>
#include <optional>
#include <vector>

#include <glm/vec3.hpp>

#include "foundation/collections/randomized_loopable_queue.hpp"

namespace ladle::world {

/// Where the mouse runs next: through the checkpoints of a path in a random order, then through those of another.
class MousePaths {
 public:
  /// One that loops keeps to its path until that is changed. Throws when there is no checkpoint at all.
  MousePaths(const std::vector<std::vector<glm::vec3>>& paths, bool loopsCurrentGraph, Random& random);

  /// Those too near to the last one are passed over, unless there are no others.
  glm::vec3 Next();
  void ChangePath();

 private:
  using Path = zeph::RandomizedLoopableQueue<glm::vec3>;
  using Paths = zeph::RandomizedLoopableQueue<Path>;
  glm::vec3 Take();

  Paths paths_;
  std::shared_ptr<Path> activePath_ = std::make_shared<Path>();
  bool loopsCurrentGraph_;
  std::size_t checkpoints_ = 0;
  std::optional<glm::vec3> last_;
};

}  // namespace ladle::world
