/*
 * Declares classes of the economy by name, so that a header can use them in pointers, references
 * and function signatures without including their definitions. Code that calls their members,
 * creates them or holds them by value needs the full headers.
 */
#pragma once

// The settled classes of the economy, for headers that only name them.

namespace ladle::world::inline accessors {
// A declaration has to stand in the same inline namespace as its definition. In another one it
// would name a second, unrelated class, and the short name would become ambiguous within
// ladle::world.
class CustomerAccessor;
class CustomerSatisfactionAccessor;
class DailyRewardAccessor;
class InspectorAccessor;
class MenuDeckAccessor;
class OfflineEarningAccessor;
class PassiveBoostAccessor;
class ProductAccessor;
class ProductContextAccessor;
class ProductLineAccessor;
class ProductLineContextAccessor;
class RecipeAccessor;
class RecipeContextAccessor;
class RecipeThemeAccessor;
class RestaurantMouseDataAccessor;
class SupervisorAccessor;
class TablesContextAccessor;
class UnlockAccessor;
class UnlockReadyAccessor;
class UnlockTimerAccessor;
class UpgradeUnlockAccessor;
class VIPBoostAccessor;
class WorkersContextAccessor;
}  // namespace ladle::world::inline accessors

namespace ladle::world::inline controllers {
class CustomerController;
class CustomerSatisfactionController;
class DailyRewardController;
class InspectorController;
class MenuDeckController;
class OfflineEarningController;
class PurchaseController;
class StockController;
class UnlockController;
class UnlockReadyController;
class UnlockTimerController;
class UpgradeController;
class WorldUnlockController;
}  // namespace ladle::world::inline controllers

namespace ladle::world::inline systems {
class CustomerSpawnLoopSystem;
}  // namespace ladle::world::inline systems

namespace ladle::world::inline ui_visuals {
struct RecipeTheme;
}  // namespace ladle::world::inline ui_visuals
