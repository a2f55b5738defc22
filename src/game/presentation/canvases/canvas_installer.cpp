#include "engine/scene/scene_installer.hpp"
#include "game/presentation/canvases/canvas_manager.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline installers {

/// The rules by which screens open and close. The screens themselves come with the UILoader of the world's scene.
class CanvasInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bind<CanvasUIsAccessor>();
    container.bind<Invitations>();
    container.bind<UICanvasManager>().andInterfaces().atStart();
  }

 private:
  DESCRIBED(CanvasInstaller);
};

FIELDS(CanvasInstaller)

}  // namespace ladle::world::inline installers
