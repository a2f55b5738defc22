/*
 * Registers a scene's boost system with the container: managers, controllers, accessors and the
 * systems that start with the scene. The factories at the end build on each other, as the
 * generator makes loops, a loop makes its batches and a batch makes its boosts. Those objects are
 * therefore not bound singly, but made from the configured names.
 */
#include "engine/scene/scene_installer.hpp"
#include "game/boosts/offers/boost_offer_generator.hpp"
#include "game/boosts/offers/boost_trials.hpp"
#include "game/boosts/offers/delivery_boost_data_provider.hpp"
#include "game/boosts/offers/offer_request_prompter.hpp"
#include "game/boosts/offers/paid_boosts.hpp"
#include "game/boosts/offers/stock_boost.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/economy/boosts/boost_controller.hpp"
#include "game/economy/boosts/boost_offer_manager.hpp"
#include "game/economy/boosts/revenue_boost.hpp"
#include "game/world_core/access_rules.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline installers {

class BoostManagerInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bind<BoostOfferManager>().asInterfaces().atStart();
    container.bind<RestaurantBoostOfferManager>().atStart();
    BindController<BoostController>(container).as<IBoostController>();
    BindAccessor<BoostContextAccessor>(container);
    BindAccessor<BoostBatchContextAccessor>(container);
    BindAccessor<BoostBatchLoopContextAccessor>(container);
    container.bind<DeliveryBoostDataProvider>();
    container.bind<BoostTrials>();

    // The only binding here with an explicit order. Keep the number when moving the line, as it
    // sets this controller's place among those that start.
    BindController<RevenueBoostController>(container).asInterfaces().atStart().order(-5);
    BindAccessor<RevenueBoostAccessor>(container);
    container.bind<RevenueBoostSystem>().asInterfaces().atStart();

    // Bound by its interfaces alone, so it takes part in start and disposal but cannot be asked
    // for by its class. The systems below that name their own type as well can be.
    container.bind<StockBoostConditionSystem>().as<IInitializable, IDisposable>().atStart();
    container.bind<StockBoostStockSystem>().as<IInitializable, IDisposable>().atStart();

    container.bind<OfferOfferedStateDelayerSystem>()
        .as<OfferOfferedStateDelayerSystem, IInitializable, IDisposable>()
        .atStart();
    container.bind<OfferActiveStateDelayerSystem>()
        .as<OfferActiveStateDelayerSystem, IInitializable, IDisposable>()
        .atStart();
    // Optional, so the event may be fired while nobody listens.
    container.signals().declare<VIPsPaidEvent>(Audience::Optional);
    container.bind<PaidBoostsSystem>().as<PaidBoostsSystem, IInitializable, IDisposable>().atStart();
    container.bind<OfferRequestPrompter>();
    container.bindFactory<Boost>();
    container.bindFactory<BoostBatch>();
    container.bindFactory<BoostBatchLoop>();
    container.bind<BoostOfferGeneratorSystem>().as<BoostOfferGeneratorSystem, IInitializable, IDisposable>().atStart();
  }

 private:
  DESCRIBED(BoostManagerInstaller);
};

FIELDS(BoostManagerInstaller)

}  // namespace ladle::world::inline installers
