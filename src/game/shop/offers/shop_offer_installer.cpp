/*
 * Binds the classes of timed offers into a world's container, the rules apart from what shows
 * them. The order numbers matter: the records are mended first, then the accessors are made that
 * read them, then the manager starts.
 */
#include "game/shop/offers/shop_offer_installer.hpp"

#include "game/shop/offers/shop_offer_accessors.hpp"
#include "game/shop/offers/shop_offer_controller.hpp"
#include "game/shop/offers/shop_offer_manager.hpp"
#include "game/shop/offers/shop_offer_popup_system.hpp"
#include "game/shop/offers/shop_offer_prices.hpp"
#include "game/shop/offers/shop_offer_trigger_system.hpp"
#include "game/world_core/access_rules.hpp"

namespace ladle::world::inline installers {

FIELDS(ShopOfferInstaller)
FIELDS(ShopOfferPopupInstaller)

void ShopOfferInstaller::Install(Container& container) {
  // All three come before the saved timers run again, which is at -1.
  BindController<ShopOfferController>(container).andInterfaces().order(-4);
  BindItemAccessors<ShopOfferAccessor>(container);
  BindAccessor<ShopOfferContextAccessor>(container).andInterfaces().order(-3);
  // It asks the context accessor for its offers on starting, so it must follow -3, and it listens
  // before saved timers can end.
  container.bind<ShopOfferManager>().andInterfaces().atStart().order(-2);
  container.bind<ShopOfferTriggerSystem>().asInterfaces().atStart();
}

void ShopOfferPopupInstaller::Install(Container& container) {
  container.bind<ShopOfferShopDataLoaderSystem>();
  container.bind<ShopOfferPopupSystem>().andInterfaces().atStart();
}

}  // namespace ladle::world::inline installers
