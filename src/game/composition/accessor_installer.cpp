/*
 * Registers the accessors of a world with its container, so that other classes can ask for them by
 * type. Nothing is fetched from the container here, so no binding uses the result of an earlier
 * one. Most lines go through the two helpers for accessors, and the endings say under which types
 * one is found and whether it is wanted from the start.
 */
#include "game/composition/world_installers.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/accessors/recipe_theme_accessor.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/accessors/tables_accessor.hpp"
#include "game/economy/accessors/vip_boost_accessor.hpp"
#include "game/economy/rewards/daily_reward_accessor.hpp"
#include "game/economy/service/customer_accessor.hpp"
#include "game/economy/service/customer_satisfaction_accessor.hpp"
#include "game/economy/unlocks/unlock_accessor.hpp"
#include "game/economy/unlocks/unlock_timer_accessors.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/economy/visitors/inspector_accessor.hpp"
#include "game/economy/visitors/restaurant_mouse_data_accessor.hpp"
#include "game/online/analytics_accessor.hpp"
#include "game/online/restaurant_ads_accessor.hpp"
#include "game/production/street/car_accessor.hpp"
#include "game/service_sim/cashier_accessor.hpp"
#include "game/world_core/access_rules.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/level_accessor.hpp"
#include "game/world_core/reward_accessor.hpp"
#include "game/world_core/visual_accessor.hpp"

namespace ladle::world {

FIELDS(AccessorInstaller)

void AccessorInstaller::Install(Container& container) {
  // Economy, products, product lines and recipes come in pairs: an accessor for single items and a
  // context accessor for the whole set. ProductSaleUI shows the use, as it wants the
  // ProductContextAccessor and gets its ProductAccessors from there.
  BindItemAccessors<EconomyAccessor>(container);
  BindAccessor<EconomyContextAccessor>(container);
  BindItemAccessors<ProductAccessor>(container);
  BindAccessor<ProductContextAccessor>(container);
  BindAccessor<WorldUnlockAccessor>(container);
  BindAccessor<RecipeThemeAccessor>(container);
  BindItemAccessors<ProductLineAccessor>(container);
  BindAccessor<ProductLineContextAccessor>(container);
  BindItemAccessors<RecipeAccessor>(container);
  BindAccessor<RecipeContextAccessor>(container);
  // Bound on the container directly, as are XPEarningAccessor, CarAccessor and
  // UpgradeUnlockAccessor below. A change to BindAccessor therefore does not reach these four.
  container.bind<AnalyticsAccessor>().atStart();
  BindAccessor<LevelAccessor>(container);
  BindAccessor<StarAccessor>(container);
  BindAccessor<OfflineEarningAccessor>(container);
  // An accessor that has to work before anybody asks for it needs the mark for the start; without
  // it, this list does not request one early.
  BindAccessor<InspectorAccessor>(container).andInterfaces().atStart();
  BindAccessor<SupervisorAccessor>(container);
  BindAccessor<VIPBoostAccessor>(container);
  BindAccessor<CustomerAccessor>(container);
  BindAccessor<UnlockReadyAccessor>(container);
  BindAccessor<UnlockTimerAccessor>(container);
  BindAccessor<UnlockAccessor>(container);
  BindAccessor<CurrencyDefinitionAccessor>(container).andInterfaces();
  BindAccessor<TablesContextAccessor>(container);
  BindAccessor<WorkersContextAccessor>(container);
  // Named by its interface, so users ask for IVisualAccessor, whereas CurrencyDefinitionAccessor
  // above is bound with its interfaces added.
  BindAccessor<VisualAccessor>(container).as<IVisualAccessor>().atStart();
  BindAccessor<RewardAccessor>(container);
  BindAccessor<CashierAccessor>(container).atStart();
  BindAccessor<PassiveBoostAccessor>(container);
  container.bind<XPEarningAccessor>();
  container.bind<CarAccessor>().atStart();
  container.bind<UpgradeUnlockAccessor>();
  BindAccessor<MenuDeckAccessor>(container);
  BindAccessor<RestaurantMouseDataAccessor>(container);
  BindAccessor<CustomerSatisfactionAccessor>(container).atStart();
  BindAccessor<DailyRewardAccessor>(container);
  BindAccessor<RestaurantAdsAccessor>(container);
}

}  // namespace ladle::world
