/*
 * Fills the boot scene's container with the initializer, its three stages and the scene's terms
 * dialog. The initializer is bound to begin at the container's start; the stages are there for it
 * to ask for.
 */
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/scene_installer.hpp"
#include "game/data/session_info.hpp"
#include "game/startup/asset_stage.hpp"
#include "game/startup/authentication_stage.hpp"
#include "game/startup/cloud_stage.hpp"
#include "game/startup/session_initializer.hpp"
#include "game/startup/terms_ui.hpp"
#include "kernel/describe.hpp"

namespace ladle::inline startup {

/// What the boot scene's container has.
class SessionInitializationInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bindInstance(*termsUI_);
    container.bind<SessionInitializer>().andInterfaces().atStart();
    container.bind<CloudStage>();
    container.bind<AuthenticationStage>();
    container.bind<AssetStage>();
    // In such a build the initializer waits for a version to be forced, and this panel is where
    // the developer picks it.
    if (container.get<SessionInfo>().IsDevelopmentBuild())
      container.get<Prefabs>().make(devVersionUI_, scene(), &object());
  }

 private:
  DESCRIBED(SessionInitializationInstaller);
  Ref<TermsUI> termsUI_;
  std::string devVersionUI_;
};

FIELDS(SessionInitializationInstaller, termsUI_, devVersionUI_)

}  // namespace ladle::inline startup
