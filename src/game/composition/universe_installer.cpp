/*
 * Binds what the worlds share: their loading and downloads, the shop's offers, ads, analytics and
 * the manager of the universe itself. Part of it comes from smaller installers, the rest is bound
 * directly. Systems with atStart run from the beginning, while the loading helpers are bound
 * without it, and worlds come out of a factory.
 */
#include "game/composition/universe_installer.hpp"

#include "foundation/scenes/application_event_listener.hpp"
#include "game/data/saves/world_bound_data_saver.hpp"
#include "game/localisation/localization_installers.hpp"
#include "game/online/advertising/ad_installer.hpp"
#include "game/online/analytics/analytics_installers.hpp"
#include "game/online/push/push_initializer.hpp"
#include "game/universe/restaurant_localization_world_id_getter.hpp"
#include "game/universe/returning_player.hpp"
#include "game/universe/session_timeout_system.hpp"
#include "game/universe/shop_offer_world_manager.hpp"
#include "game/universe/shop_offers_loading.hpp"
#include "game/universe/ui/universe_scene_installer.hpp"
#include "game/universe/universe_manager.hpp"
#include "game/universe/universe_start.hpp"
#include "game/universe/world_bundles_manager.hpp"
#include "game/universe/world_change_clouds.hpp"
#include "game/universe/world_data_loading.hpp"
#include "game/universe/world_download.hpp"
#include "game/world_core/events/universe_event_installer.hpp"
#include "game/world_core/timelines/timeline_installers.hpp"

namespace ladle::universe {
void UniverseInstaller::Install(Container& container) {
  container.install<UniverseEventInstaller>();
  container.install<zeph::WorldApplicationEventListenerInstaller>();
  container.install<LocalizationInstaller>();
  container.install<AdInstaller>();
  container.bind<zeph::PushExternalIdUpdater>().atStart();
  // A factory, because a saver is made for a world at a time; callers get it as
  // IWorldBoundDataSaver.
  container.bindFactory<WorldBoundDataSaver, IWorldBoundDataSaver>();
  container.install<world::UniversalTimersInstaller>();
  container.bindValue("WorldOffset", glm::vec3(200, 0, 0));  // far more than a world is wide
  container.bind<SimpleABTestImporter>().andInterfaces().atStart();
  container.bind<WorldBundlesManager>().as<IWorldBundlesManager>();
  // This and the next two carry no atStart and no interface, so they are asked for by their own
  // class.
  container.bind<WorldDownload>();
  container.bind<WorldDataLoading>();
  container.bind<ShopOffersLoading>();
  container.bind<ShopOfferWorldManager>().as<IShopOfferWorldManager>();
  container.bind<WorldChangeClouds>();
  // A factory too, so that there can be more than one WorldManager, unlike the single
  // UniverseManager below.
  container.bindFactory<WorldManager>();
  container.bind<UniverseManager>().andInterfaces().atStart();
  container.install<UniverseAnalyticsInstaller>();
  // The only order in this installer: -1 sets it apart from UniverseManager, although that is
  // bound earlier.
  container.bind<UniverseStart>().asInterfaces().atStart().order(-1);
  container.bind<SessionTimeoutSystem>().asInterfaces().atStart();
  container.bind<ReturningPlayer>().asInterfaces().atStart();
  // Bound under the foundation's interface alone, so localisation can ask for a world's id without
  // knowing this class.
  container.bind<RestaurantLocalizationWorldIdGetter>().as<zeph::ILocalizationWorldIDGetter>();
  container.install<UniverseSceneInstaller>();
}

}  // namespace ladle::universe
