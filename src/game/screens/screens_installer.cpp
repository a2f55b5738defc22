/*
 * Binds the systems and values that the screens of a restaurant get by injection. The reward
 * systems start with the scene, so that pending rewards are paid and level signals heard without a
 * screen having to ask for them.
 */
#include "engine/scene/scene_installer.hpp"
#include "game/production/ui/product_guide.hpp"
#include "game/screens/popups/recipe_celebration_system.hpp"
#include "game/screens/rewards/reward_system.hpp"
#include "game/screens/rewards/reward_trigger_system.hpp"
#include "game/world_core/access_rules.hpp"
#include "kernel/class.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world::inline installers {

/// What the restaurant's screens need beside their prefabs.
class ScreensInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bindInstance(managerOfflineImpactTime_).named("ManagerOfflineImpactTime");
    container.bind<ProductGuide>();
    // Bound by its interfaces, since RewardTriggerSystem asks for IRewardSystem and not for this
    // class.
    container.bind<RewardSystem>().asInterfaces().atStart().onlyFor(SystemAccessLimiter);
    container.bind<RewardTriggerSystem>().asInterfaces().atStart().onlyFor(SystemAccessLimiter);
    container.bind<RecipeCelebrationSystem>().atStart();
  }

 private:
  DESCRIBED(ScreensInstaller);
  int managerOfflineImpactTime_ = 8;  // hours for which the restaurant earns with a manager
};

FIELDS(ScreensInstaller, managerOfflineImpactTime_)

}  // namespace ladle::world::inline installers
