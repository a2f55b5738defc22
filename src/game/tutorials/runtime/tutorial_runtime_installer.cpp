#include "engine/device/preferences.hpp"
#include "engine/scene/scene.hpp"
#include "engine/scene/scene_installer.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "game/data/session_info.hpp"
#include "game/tutorials/runtime/tutorial_analytics_adapter.hpp"
#include "game/tutorials/runtime/tutorial_data_loading_system.hpp"
#include "game/tutorials/runtime/tutorial_starter.hpp"
#include "game/tutorials/runtime/tutorial_trigger_system.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world::inline installers {

/// What loads and starts a world's tutorials, by the trigger data that the TutorialInstaller has chosen. Where
/// tutorials are off, only the console starts one.
class TutorialRuntimeInstaller final : public SceneInstaller {
 public:
  INJECT(TutorialRuntimeInstaller, (const SessionInfo* session)) {
    followsTriggers_ = session && !session->AreTutorialsOff();
  }

  void Install(Container& container) override {
    container.bind<TutorialDataLoadingSystem>().given(Ref<Scene>(scene())).andInterfaces().atStart();
    container.bind<TutorialStarter>().andInterfaces().atStart();
    container.bind<NullTutorialAnalyticsAdapter>().as<ITutorialAnalyticsAdapter>();
    if (!followsTriggers_) return;
    container.bind<TutorialTriggerSystem>().asInterfaces().atStart();
    container.bindFactory<TutorialTriggerFollower>();
  }

 private:
  DESCRIBED(TutorialRuntimeInstaller);
  bool followsTriggers_ = false;
};
FIELDS(TutorialRuntimeInstaller)

}  // namespace ladle::world::inline installers
