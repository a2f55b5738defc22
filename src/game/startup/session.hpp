#pragma once
#include <functional>
#include <memory>

#include "engine/forward.hpp"
#include "engine/scene/boot_scene.hpp"
#include "kernel/forward.hpp"

namespace ladle::inline startup {

/// All of the game that a reload throws away and makes anew: every scene but the lasting one, and a container below the
/// project's. That is first the boot scene's and then the universe's, which takes its place.
class Session final : public Lifetime, public BootScene {
 public:
  struct Plan {
    /// Its objects are switched off, and begin once its installers have run.
    std::function<Scene&()> openBoot;
    std::function<void(Container&)> installUniverse;
    /// Before each session, when nothing of an older one is left.
    std::function<void()> prepare = [] {};
    /// A scene's container has not come up, other than in begin().
    std::function<void(std::exception_ptr)> failed = [](auto) {};
  };

  Session(Container& project, Stage& stage, Plan plan);
  ~Session() override;

  /// The first time.
  void begin();
  /// Between two frames, the old session is gone and the new one begins. Who asks meanwhile waits for the same one.
  Completion<> load() override;

  /// In the next frame the boot scene is gone, and the universe's container starts.
  void enterUniverse() { replaceBoot().forget(); }

  /// Absent until it has started, and during a reload.
  Container* universe() const { return isInUniverse_ && !isLoading_ ? container_.get() : nullptr; }

 private:
  Task<> reload();
  Task<> replaceBoot();
  void end();

  Container& project_;
  Stage& stage_;
  Plan plan_;
  std::shared_ptr<Container> container_;  // its own; shared only with weak references
  Completion<> loaded_;
  bool isLoading_ = false, isInUniverse_ = false;
};

}  // namespace ladle::inline startup
