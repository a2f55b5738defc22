#include "engine/scene/object.hpp"
#include "engine/scene/scene_installer.hpp"
#include "game/visitors/inspector_manager.hpp"
#include "game/visitors/restaurant_mouse_path_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world::inline installers {

/// Makes those below it known who send the inspector and the mouse.
class VisitorsInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    if (auto* inspections = object().getBelow<InspectorManager>()) container.bindInstance(*inspections);
    if (auto* mice = object().getBelow<RestaurantMousePathManager>()) container.bindInstance(*mice);
  }

 private:
  DESCRIBED(VisitorsInstaller);
};

FIELDS(VisitorsInstaller)

}  // namespace ladle::world::inline installers
