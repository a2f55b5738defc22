#pragma once
#include <functional>
#include <string>
#include <utility>

#include "engine/prefab/prefabs.hpp"

namespace ladle {

/// One prefab, to be made as often as one likes.
class Prefab {
 public:
  Prefab(Prefabs& prefabs, std::string address) : prefabs_(prefabs), address_(std::move(address)) {}

  Object& make(Scene& scene, Object* parent = nullptr, const std::function<void(Object&)>& prepare = nullptr) const {
    return prefabs_.make(address_, scene, parent, prepare);
  }

 private:
  Prefabs& prefabs_;
  std::string address_;
};

}  // namespace ladle
