#include "boosts/boost_accessors.hpp"
#include "decoration/decoration_accessor.hpp"
#include "economy/accessors/menu_deck_accessor.hpp"
#include "economy/accessors/offline_earning_accessor.hpp"
#include "economy/accessors/product_accessor.hpp"
#include "economy/accessors/product_line_accessor.hpp"
#include "economy/accessors/recipe_accessor.hpp"
#include "economy/accessors/recipe_theme_accessor.hpp"
#include "economy/accessors/staff_accessor.hpp"
#include "economy/accessors/tables_accessor.hpp"
#include "economy/accessors/vip_boost_accessor.hpp"
#include "economy/accessors/world_text_accessor.hpp"
#include "economy/rewards/daily_reward_accessor.hpp"
#include "economy/unlocks/unlock_accessor.hpp"
#include "economy/unlocks/unlock_timer_accessors.hpp"
#include "economy/visitors/inspector_accessor.hpp"
#include "economy/visitors/restaurant_mouse_data_accessor.hpp"
#include "world_core/economy_accessor.hpp"
#include "world_core/guests.hpp"
#include "world_core/installers/access_rules.hpp"
#include "world_core/installers/world_installers.hpp"
#include "world_core/level_accessor.hpp"
#include "world_core/player_habits.hpp"
#include "world_core/reward_accessor.hpp"
#include "world_core/visual_accessor.hpp"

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
