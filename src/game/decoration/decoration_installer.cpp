/*
 * Binds the decoration services into the scene's container, so that other code can ask for them by
 * their interfaces; the mode manager also gets the times set on this installer.
 */
#include "engine/scene/scene_installer.hpp"
#include "game/decoration/decoration_mode_ui_manager.hpp"
#include "game/economy/decoration/decoration_progress_controller.hpp"
#include "game/economy/decoration/decorations_data_holder.hpp"
#include "game/world_core/access_rules.hpp"

namespace ladle::world::inline installers {

class DecorationInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    BindController<DecorationProgressController>(container).as<IDecorationProgressController>();
    BindAccessor<DecorationAccessor>(container).andInterfaces();
    container.bind<DecorationsDataHolder>().andInterfaces();
    // It listens for DecorationSwitching from its constructor on, so it has to exist before anyone
    // asks for it.
    container.bind<DecorationModeUIManager>().given(times_).andInterfaces().atStart();
  }

 private:
  DESCRIBED(DecorationInstaller);
  DecorationModeTimes times_;
};

FIELDS(DecorationInstaller, times_)

}  // namespace ladle::world::inline installers
