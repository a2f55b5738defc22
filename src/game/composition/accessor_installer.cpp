#include "game/boosts/boost_accessors.hpp"
#include "game/composition/access_rules.hpp"
#include "game/composition/world_installers.hpp"
#include "game/decoration/decoration_accessor.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/accessors/recipe_theme_accessor.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/accessors/tables_accessor.hpp"
#include "game/economy/accessors/vip_boost_accessor.hpp"
#include "game/economy/accessors/world_text_accessor.hpp"
#include "game/economy/rewards/daily_reward_accessor.hpp"
#include "game/economy/service/customer_accessor.hpp"
#include "game/economy/service/customer_satisfaction_accessor.hpp"
#include "game/economy/unlocks/unlock_accessor.hpp"
#include "game/economy/unlocks/unlock_timer_accessors.hpp"
#include "game/economy/visitors/inspector_accessor.hpp"
#include "game/economy/visitors/restaurant_mouse_data_accessor.hpp"
#include "game/online/analytics_accessor.hpp"
#include "game/online/restaurant_ads_accessor.hpp"
#include "game/production/car_accessor.hpp"
#include "game/service_sim/cashier_accessor.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/level_accessor.hpp"
#include "game/world_core/reward_accessor.hpp"
#include "game/world_core/visual_accessor.hpp"

namespace ladle::world {

FIELDS(AccessorInstaller)

/// For everybody who only looks.
template <class T>
static BindingOf<T> context(Container& container) {
  auto binding = container.bind<T>();
  binding.onlyFor(ContextAccessLimiter);
  return binding;
}

/// Accessors of single items, which the context accessor of their kind makes and keeps.
template <class T>
static void items(Container& container) {
  container.bindFactory<T>().onlyFor(FactoryAccessLimiter);
}

void AccessorInstaller::Install(Container& container) {
  items<EconomyAccessor>(container);
  context<EconomyContextAccessor>(container);
  items<ProductAccessor>(container);
  context<ProductContextAccessor>(container);
  context<RecipeThemeAccessor>(container);
  items<ProductLineAccessor>(container);
  context<ProductLineContextAccessor>(container);
  items<RecipeAccessor>(container);
  context<RecipeContextAccessor>(container);
  context<WorldTextAccessor>(container);
  container.bind<AnalyticsAccessor>().atStart();
  context<BoostContextAccessor>(container);
  context<LevelAccessor>(container);
  context<StarAccessor>(container);
  context<OfflineEarningAccessor>(container);
  context<InspectorAccessor>(container).andInterfaces().atStart();
  context<SupervisorAccessor>(container);
  context<VIPBoostAccessor>(container);
  context<CustomerAccessor>(container);
  context<UnlockReadyAccessor>(container);
  context<UnlockTimerAccessor>(container);
  context<UnlockAccessor>(container);
  context<CurrencyDefinitionAccessor>(container).andInterfaces();
  context<TablesContextAccessor>(container);
  context<WorkersContextAccessor>(container);
  context<VisualAccessor>(container).as<IVisualAccessor>().atStart();
  context<RewardAccessor>(container);
  context<CashierAccessor>(container).atStart();
  context<PassiveBoostAccessor>(container);
  container.bind<XPEarningAccessor>();
  container.bind<CarAccessor>().atStart();
  container.bind<UpgradeUnlockAccessor>();
  context<MenuDeckAccessor>(container);
  context<RevenueBoostAccessor>(container).atStart();
  context<RestaurantMouseDataAccessor>(container);
  context<CustomerSatisfactionAccessor>(container).atStart();
  context<DailyRewardAccessor>(container);
  context<DecorationAccessor>(container);
  context<RestaurantAdsAccessor>(container);
}

}  // namespace ladle::world
