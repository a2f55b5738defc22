/*
 * Binds SkinShop in the scene's container, and the scene itself under the name "Spots", so that
 * both can be found through injection.
 */
#include "engine/scene/scene.hpp"
#include "engine/scene/scene_installer.hpp"
#include "game/decoration/skins/quor_skin_manager.hpp"

namespace ladle::world::inline installers {

class SkinInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bind<SkinShop>();
    container.bindInstance(scene()).named("Spots");  // where the console looks for them
  }

 private:
  DESCRIBED(SkinInstaller);
};

FIELDS(SkinInstaller)

}  // namespace ladle::world::inline installers
