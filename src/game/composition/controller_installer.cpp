#include "game/boosts/stock_boost_stock_controller.hpp"
#include "game/composition/access_rules.hpp"
#include "game/composition/world_installers.hpp"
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
#include "game/world_core/currency_controller.hpp"
#include "game/world_core/data_progression_controller.hpp"
#include "game/world_core/level_controller.hpp"
#include "game/world_core/persistent_data_store_controller.hpp"
#include "game/world_core/reward_controller.hpp"
#include "game/world_core/save_repair.hpp"

namespace ladle::world {

FIELDS(ControllerInstaller)

template <class T>
static BindingOf<T> controller(Container& container) {
  auto binding = container.bind<T>();
  binding.onlyFor(ControllerAccessLimiter);
  return binding;
}

void ControllerInstaller::Install(Container& container) {
  controller<WorldUnlockController>(container).as<IWorldUnlockController>().atStart();
  controller<ProductContextController>(container).andInterfaces().atStart();
  controller<ProductLineContextController>(container).asInterfaces();
  controller<RecipeContextController>(container).andInterfaces();
  controller<UserReviewPrompterController>(container);
  controller<TablesContextController>(container).asInterfaces();
  controller<UnlockController>(container).as<IUnlockController>().atStart();
  controller<UpgradeController>(container).as<IUpgradeController>().atStart();
  controller<StockController>(container).as<IStockController>().atStart();
  controller<StockBoostStockController>(container).as<IStockBoostStockController>().atStart();
  controller<CurrencyController>(container).andInterfaces().atStart();
  controller<PurchaseController>(container).andInterfaces().atStart();
  controller<DataProgressionController>(container).as<IDataProgressionController>().atStart();
  controller<LevelController>(container).as<ILevelController>().atStart();
  controller<OfflineEarningController>(container).andInterfaces().atStart();
  controller<StarController>(container).as<IStarController>().atStart();
  controller<PersistentDataStoreController>(container).andInterfaces();
  controller<RewardController>(container).as<IRewardController>().atStart();
  controller<MenuDeckController>(container).andInterfaces().atStart();
  controller<UnlockReadyController>(container).as<IUnlockReadyController>().atStart();
  controller<UnlockTimerController>(container).andInterfaces().atStart();
  controller<RestaurantAdsController>(container).atStart();
  controller<AnalyticsController>(container);
  controller<CustomerSatisfactionController>(container).atStart();
  controller<DailyRewardController>(container).as<IDailyRewardController>().atStart();
  controller<CustomerController>(container).andInterfaces().atStart();
  controller<InspectorController>(container).atStart();
}

}  // namespace ladle::world
