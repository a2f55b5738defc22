/*
 * Registers the controllers of a world, the counterpart of the accessors in AccessorInstaller.
 * What differs from line to line is how a controller can be asked for, by one interface, by its
 * interfaces, by its class or by both, and whether it is wanted from the start. The calls only
 * register; none of them fetches a controller.
 */
#include "game/composition/world_installers.hpp"
#include "game/economy/boosts/stock_boost_stock_controller.hpp"
#include "game/economy/purchase_controller.hpp"
#include "game/economy/rewards/daily_reward_controller.hpp"
#include "game/economy/rewards/offline_earning_controller.hpp"
#include "game/economy/service/customer_controller.hpp"
#include "game/economy/service/customer_satisfaction_controller.hpp"
#include "game/economy/service/menu_deck.hpp"
#include "game/economy/service/stock_controller.hpp"
#include "game/economy/unlocks/unlock_controller.hpp"
#include "game/economy/unlocks/unlock_ready_controller.hpp"
#include "game/economy/unlocks/unlock_timer_controller.hpp"
#include "game/economy/unlocks/world_unlock_controller.hpp"
#include "game/economy/upgrade_controller.hpp"
#include "game/economy/visitors/inspector_controller.hpp"
#include "game/online/analytics_controller.hpp"
#include "game/online/restaurant_ads_controller.hpp"
#include "game/online/user_review_prompter_controller.hpp"
#include "game/service_sim/cashier_accessor.hpp"
#include "game/world_core/access_rules.hpp"
#include "game/world_core/controllers/currency_controller.hpp"
#include "game/world_core/controllers/data_progression_controller.hpp"
#include "game/world_core/controllers/level_controller.hpp"
#include "game/world_core/controllers/persistent_data_store_controller.hpp"
#include "game/world_core/controllers/reward_controller.hpp"
#include "game/world_core/controllers/save_repair.hpp"

namespace ladle::world {

FIELDS(ControllerInstaller)

void ControllerInstaller::Install(Container& container) {
  // The form with one named interface. Users depend on that interface, so the class behind it can
  // be exchanged on this line.
  BindController<WorldUnlockController>(container).as<IWorldUnlockController>().atStart();
  BindController<ProductContextController>(container).andInterfaces().atStart();
  // Bound by its interfaces and without the class itself, like the controllers for progress,
  // tables and waiting unlocks below. None of these four is marked for the start.
  BindController<ProductLineContextController>(container).asInterfaces();
  BindController<RecipeContextController>(container).andInterfaces();
  // With no ending at all, users have to ask for the class, and nothing on this line requests it
  // early. The same holds for AnalyticsController and TipJarController.
  BindController<UserReviewPrompterController>(container);
  BindController<ProgressContextController>(container).asInterfaces();
  BindController<TablesContextController>(container).asInterfaces();
  BindController<WaitingUnlocksController>(container).asInterfaces();
  BindController<UnlockController>(container).as<IUnlockController>().atStart();
  BindController<UpgradeController>(container).as<IUpgradeController>().atStart();
  BindController<StockController>(container).as<IStockController>().atStart();
  // Has an interface of its own beside IStockController, so a user chooses between the two stock
  // controllers by type and neither binding stands in for the other.
  BindController<StockBoostStockController>(container).as<IStockBoostStockController>().atStart();
  BindController<CurrencyController>(container).andInterfaces().atStart();
  BindController<PurchaseController>(container).andInterfaces().atStart();
  BindController<DataProgressionController>(container).as<IDataProgressionController>().atStart();
  BindController<LevelController>(container).as<ILevelController>().atStart();
  BindController<OfflineEarningController>(container).andInterfaces().atStart();
  BindController<StarController>(container).as<IStarController>().atStart();
  // Unlike its neighbours, it is not marked for the start, so this line leaves its making to the
  // first user.
  BindController<PersistentDataStoreController>(container).andInterfaces();
  BindController<RewardController>(container).as<IRewardController>().atStart();
  BindController<MenuDeckController>(container).andInterfaces().atStart();
  BindController<UnlockReadyController>(container).as<IUnlockReadyController>().atStart();
  BindController<UnlockTimerController>(container).andInterfaces().atStart();
  BindController<RestaurantAdsController>(container).andInterfaces().atStart();
  BindController<AnalyticsController>(container);
  // Marked for the start but bound without an interface, as is InspectorController below. A
  // controller that must do its work even if no other class wants it needs that mark.
  BindController<CustomerSatisfactionController>(container).atStart();
  BindController<DailyRewardController>(container).as<IDailyRewardController>().atStart();
  BindController<CustomerController>(container).andInterfaces().atStart();
  BindController<InspectorController>(container).atStart();
  BindController<TipJarController>(container);
}

}  // namespace ladle::world
