#pragma once
#include "engine/forward.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::universe {

/// Opens the scene "Universe" and runs the installers that stand in it. Its objects begin when the container starts.
class UniverseSceneInstaller final : public Installer {
 public:
  INJECTED(UniverseSceneInstaller, (Stage & stage, Prefabs& prefabs)) : stage_(stage), prefabs_(prefabs) {}
  void Install(Container& container) override;

 private:
  Stage& stage_;
  Prefabs& prefabs_;
};

}  // namespace ladle::universe
