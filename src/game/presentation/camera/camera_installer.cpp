#include "engine/scene/scene_installer.hpp"
#include "engine/ui/world_touches.hpp"
#include "game/presentation/camera/camera_controller.hpp"
#include "game/presentation/camera/camera_manager.hpp"
#include "game/presentation/camera/world_ui_scaling.hpp"

namespace ladle::world::inline cameras {

/// The camera's parent is the pivot: it stands on the floor, where the world is first looked at.
class CameraInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bindInstance(*camera_);
    container.bindInstance<const CameraControllerSettings>(settings_);
    container.bind<CameraController>().andInterfaces().atStart();
    container.bind<CameraManager>().atStart();
    container.bind<WorldUICameraSizeFitterSystem>().andInterfaces();
  }

 private:
  DESCRIBED(CameraInstaller);
  Ref<Camera> camera_;
  CameraControllerSettings settings_;
};

FIELDS(CameraInstaller, camera_, settings_)

}  // namespace ladle::world::inline cameras
