/*
 * Registers the shop's controllers, accessors and systems with the scene's container, from which
 * constructors such as those of the shop contexts get their arguments.
 */
#include "engine/scene/scene_installer.hpp"
#include "game/shop/free_shop_items.hpp"
#include "game/shop/purchase_realizer_system.hpp"
#include "game/shop/shop_items.hpp"
#include "game/shop/shop_mapping_accessor.hpp"
#include "game/shop/store_purchase_system.hpp"
#include "game/world_core/access_rules.hpp"

namespace ladle::world::inline installers {

class ShopInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    // Bound by its interface, which is what HCShopContextAccessor asks for.
    BindController<PendingPurchaseController>(container).as<IPendingPurchaseController>();
    BindController<FreeShopItemsController>(container).as<IFreeShopItemsController>();
    BindAccessor<ShopMappingAccessor>(container).andInterfaces();
    BindAccessor<FreeShopItemsAccessor>(container).andInterfaces();
    // Items are bound apart from their context because the context makes them itself, one for each
    // pack in the data, through a factory it is given.
    BindItemAccessors<HCShopItemAccessor>(container);
    BindAccessor<HCShopContextAccessor>(container);
    BindItemAccessors<SCShopItemAccessor>(container);
    BindAccessor<SCShopContextAccessor>(container);
    // Granting goods is the one binding here that is restricted to certain users.
    container.bind<PurchaseRealizerSystem>().as<IPurchaseRealizer>().onlyFor(SystemAccessLimiter);
    // Has no interface; the offer popup, for example, asks for the class itself.
    container.bind<StorePurchaseSystem>();
  }

 private:
  DESCRIBED(ShopInstaller);
};

FIELDS(ShopInstaller)

}  // namespace ladle::world::inline installers
