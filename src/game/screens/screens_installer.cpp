#include "engine/scene/scene_installer.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline installers {

/// What the restaurant's screens need beside their prefabs.
class ScreensInstaller final : public SceneInstaller {
 public:
  void Install(Container&) override {}

 private:
  DESCRIBED(ScreensInstaller);
};

FIELDS(ScreensInstaller)

}  // namespace ladle::world::inline installers
