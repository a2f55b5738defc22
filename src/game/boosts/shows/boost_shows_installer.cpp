#include "engine/scene/scene.hpp"
#include "engine/scene/scene_installer.hpp"
#include "game/boosts/shows/boosted_car.hpp"
#include "game/boosts/shows/first_use_camera.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/presentation/camera/camera_manager.hpp"

namespace ladle::world::inline installers {

/// What the boosts' people share. Its scene must have the cars' manager.
class BoostShowsInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bindInstance<IBoostedCarManager>(*Ref(scene().get<BoostedCarManager>()));
    container.bindFactory<FirstUseCamera>();
  }

 private:
  DESCRIBED(BoostShowsInstaller);
};

FIELDS(BoostShowsInstaller)

}  // namespace ladle::world::inline installers
