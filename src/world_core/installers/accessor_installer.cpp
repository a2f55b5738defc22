#include "boosts/boost_accessors.hpp"
#include "decoration/decoration_accessor.hpp"
#include "economy/accessors/offline_earning_accessor.hpp"
#include "economy/accessors/product_accessor.hpp"
#include "economy/accessors/product_line_accessor.hpp"
#include "economy/accessors/recipe_accessor.hpp"
#include "economy/rewards/daily_reward_accessor.hpp"
#include "economy/unlocks/unlock_accessor.hpp"
#include "economy/unlocks/unlock_timer_accessors.hpp"
#include "world_core/economy_accessor.hpp"
#include "world_core/guests.hpp"
#include "world_core/installers/access_rules.hpp"
#include "world_core/installers/world_installers.hpp"
#include "world_core/level_accessor.hpp"
#include "world_core/player_habits.hpp"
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
  items<ProductLineAccessor>(container);
  context<ProductLineContextAccessor>(container);
  items<RecipeAccessor>(container);
  context<RecipeContextAccessor>(container);
  container.bind<AnalyticsAccessor>().atStart();
  context<BoostContextAccessor>(container);
  context<LevelAccessor>(container);
  context<OfflineEarningAccessor>(container);
  context<CustomerAccessor>(container);
  context<UnlockReadyAccessor>(container);
  context<UnlockTimerAccessor>(container);
  context<UnlockAccessor>(container);
  context<CurrencyDefinitionAccessor>(container).andInterfaces();
  context<VisualAccessor>(container).as<IVisualAccessor>().atStart();
  context<CashierAccessor>(container).atStart();
  container.bind<CarAccessor>().atStart();
  container.bind<UpgradeUnlockAccessor>();
  context<RevenueBoostAccessor>(container).atStart();
  context<CustomerSatisfactionAccessor>(container).atStart();
  context<DailyRewardAccessor>(container);
  context<DecorationAccessor>(container);
  context<RestaurantAdsAccessor>(container);
}

}  // namespace ladle::world
