/*
 * Binds the production services into the scene's container: the pool of cuttable products, the
 * branch item provider, the channel for screens, a branch factory and the cutter manager. The
 * pool's settings and the cutter manager come from the installer's own fields.
 */
#include "engine/scene/scene_installer.hpp"
#include "foundation/assets/addressable_di_pool.hpp"
#include "foundation/logging/logger.hpp"
#include "game/production/lines/branch.hpp"
#include "game/production/lines/cuttable_product.hpp"
#include "game/production/lines/cutter_manager.hpp"
#include "game/production/lines/pieces/branch_item_provider.hpp"
#include "game/production/lines/productline_ui_channel.hpp"
#include "game/world_core/unlockable_holder.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// What the product lines of a world share.
class ProductInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bind<zeph::AddressableDiPool<CuttableProduct>>().given(CuttableProductPoolSettings).andInterfaces();
    container.bind<ProductlineBranchItemProvider>().andInterfaces().atStart();
    container.bind<ProductlineUIChannel>();
    container.bindFactory<ProductlineBranch>();
    // The manager exists already and is bound as it is, so cutterManager_ has to be set before
    // Install runs.
    container.bindInstance(*cutterManager_);
  }

 private:
  DESCRIBED(ProductInstaller);
  zeph::MemoryPoolSettings CuttableProductPoolSettings;
  Ref<CutterManager> cutterManager_;
};

FIELDS(ProductInstaller, CuttableProductPoolSettings, cutterManager_)

}  // namespace ladle::world
