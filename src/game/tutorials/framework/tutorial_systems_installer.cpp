/*
 * Binds the managers that block touches, tint the screen, point, show lines and run a tutorial in
 * a scene's container, each by its own class and by its interfaces, so that the steps' WANTS
 * fields can ask for either.
 */
#include "engine/scene/scene_installer.hpp"
#include "foundation/logging/logger.hpp"
#include "game/tutorials/framework/blocker_managers.hpp"
#include "game/tutorials/framework/dialogue_manager.hpp"
#include "game/tutorials/framework/pointer_manager.hpp"
#include "game/tutorials/framework/tutorial_manager.hpp"
#include "game/tutorials/framework/tutorial_services.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world::inline installers {

/// What runs a tutorial, and what its steps work with.
class TutorialSystemsInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bind<UIBlockerManager::UIBlockerWrapper>().andInterfaces();
    container.bind<UIVisualBlockerManager::UIVisualBlockerWrapper>().andInterfaces();
    container.bind<UIPointerManager::UIPointerManagerWrapper>().andInterfaces();
    container.bind<DialogueManager::DialogueManagerWrapper>().andInterfaces();
    // The class itself has to stay bound beside its interfaces, since RestNode asks for a
    // TutorialManager.
    container.bind<TutorialManager>().andInterfaces();
  }

 private:
  DESCRIBED(TutorialSystemsInstaller);
};
FIELDS(TutorialSystemsInstaller)

}  // namespace ladle::world::inline installers
