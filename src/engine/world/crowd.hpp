#pragma once
#include <algorithm>
#include <vector>

#include <glm/geometric.hpp>

#include "engine/scene/object.hpp"

namespace ladle {

/// The objects of a scene that have an active PathWalker: a part of it. Asking it now and then is far cheaper than a
/// zone, which has to follow everybody in every step.
struct Crowd {
  explicit Crowd(Scene&) {}
  bool isAnybodyNear(const glm::vec3& point, float reach) const {
    return std::ranges::any_of(walkers, [&](auto* one) { return glm::distance(one->position(), point) < reach; });
  }
  std::vector<const Object*> walkers;
};

}  // namespace ladle
