#pragma once
#include <memory>
#include <string>

#include <glm/vec3.hpp>

#include "engine/forward.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::universe {

/// A world's scene with the container that its components take from, below the universe's. It is made in two steps, so
/// that what its installers bind is there before any of its objects begins. Nobody sees it until he is told to.
class ContainerScene final {
 public:
  ContainerScene(Container& parent, Stage& stage) : stage_(stage), container_(&parent) {}

  Container& container() { return container_; }
  Scene& scene() const { return *scene_; }

  /// Builds the prefab round `centre`, and runs its installers. Throws when there is none.
  void Install(Prefabs& prefabs, const std::string& name, const std::string& address, glm::vec3 centre);
  /// Starts the container, lets the objects begin, and finds the ways between them. Throws what cannot start.
  void Start();
  void SetShown(bool isShown);
  /// Everything is disposed now. The scene goes at the frame's end, and this must be kept until then.
  void Close();

 private:
  Stage& stage_;
  Container container_;
  Ref<Scene> scene_;
  Ref<Object> root_;
};

}  // namespace ladle::universe
