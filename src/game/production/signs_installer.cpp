#include "engine/scene/scene_installer.hpp"
#include "game/production/signs/single_open_ensurer.hpp"
#include "game/production/unlocks/unlock_timer_world_ui_manager.hpp"

namespace ladle::world {

class SignsInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bind<UISingleOpenEnsurer>();
    container.bindInstance(*timers_);
  }

 private:
  DESCRIBED(SignsInstaller);
  Ref<UnlockTimerWorldUIManager> timers_;
};

FIELDS(SignsInstaller, timers_)

}  // namespace ladle::world
