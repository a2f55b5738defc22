#include "game/visitors/mouse_paths.hpp"

#include <glm/geometric.hpp>

namespace ladle::world {

static constexpr float leastStep = 0.1f;

MousePaths::MousePaths(const std::vector<std::vector<glm::vec3>>& paths, bool loopsCurrentGraph, Random& random)
    : loopsCurrentGraph_(loopsCurrentGraph) {
  for (auto& checkpoints : paths) {
    if (checkpoints.empty()) continue;
    auto& path = paths_.DefaultList().emplace_back(std::make_shared<Path>());
    path->DefaultList() = checkpoints;
    path->Initialize(random);
    checkpoints_ += checkpoints.size();
  }
  if (checkpoints_ == 0) throw std::invalid_argument("The mouse has no path");
  paths_.Initialize(random);
}

glm::vec3 MousePaths::Next() {
  glm::vec3 next = Take();
  // The rest of this round and one more see every checkpoint.
  for (std::size_t tries = 2 * checkpoints_; tries > 0 && last_ && glm::distance(next, *last_) < leastStep; --tries)
    next = Take();
  last_ = next;
  return next;
}

glm::vec3 MousePaths::Take() {
  if (activePath_->CurrentQueue().empty()) ChangePath();
  return activePath_->GetNext(loopsCurrentGraph_ ? Path::AutoSetupNewQueue::Yes : Path::AutoSetupNewQueue::No);
}

void MousePaths::ChangePath() {
  activePath_->SetupNewQueue();
  activePath_ = paths_.GetNext(Paths::AutoSetupNewQueue::Yes);
}

}  // namespace ladle::world
