#pragma once
#include <functional>
#include <memory>

#include "engine/forward.hpp"
#include "engine/scene/boot_scene.hpp"
#include "kernel/forward.hpp"

namespace ladle {

/// All of the game that a reload throws away and makes anew: a container below the project's, and every scene but the
/// lasting one.
class Session final : public Lifetime, public BootScene {
 public:
  using Install = std::function<void(Container&)>;
  using Prepare = std::function<Task<>()>;

  /// `prepare` brings what a session cannot do without, each time one is loaded.
  Session(Container& project, Stage& stage, Install install, Prepare prepare = nullptr);
  ~Session() override;

  /// With everything prepared.
  void begin();
  /// Absent while there is none.
  Container* container() const { return isLoading_ ? nullptr : container_.get(); }
  /// Disposes what the session made and closes its scenes, which go at the frame's end.
  void end();
  /// Between two frames, the old session, if there is one, is gone and the new one begins. Who asks meanwhile waits for
  /// the same one.
  Completion<> load() override;

 private:
  Task<> reload();

  Container& project_;
  Stage& stage_;
  Install install_;
  Prepare prepare_;
  std::unique_ptr<Container> container_;
  Completion<> loaded_;
  bool isLoading_ = false;
};

}  // namespace ladle
