/*
 * Estimates what a restaurant cooked, served and earned while the player was away, from the length
 * of his absence, his staff, his tables and his menu. GetOfflineMinutes is the common factor of
 * both totals: the customers served and the dishes cooked are those minutes times a rate per
 * minute. The rates come from fixed formulas over waiters, cooks and tables, without any record of
 * single guests. GetServeValuePerMin leaves the minutes out, so being in the newest world does not
 * make it zero.
 */
#include "game/missions/kinds/mission_offline_accessor.hpp"

#include <algorithm>

#include "game/data/economic_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/economy/accessors/absence.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/accessors/tables_accessor.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/contains.hpp"
#include "kernel/text.hpp"

namespace ladle::world {

// The larger factor applies to all tables at once, not just to those from the seventh on: 6 tables
// give 12 dishes, 7 give 21.
static int DishesOfTables(int tableCount) {
  return (tableCount >= 7 ? 3 : 2) * tableCount;
}

// The last entry of unlockedWorlds counts as the newest, and the test for an empty list has to
// come before back(). The answer is fixed here, so a world unlocked later does not change it.
MissionOfflineAccessor::MissionOfflineAccessor(const EconomicData& economicData,
                                               const PersistentUniverseStateData& universeState,
                                               const universe::IWorldManager& world, const Clock& clock,
                                               const WorkersContextAccessor& workers,
                                               const TablesContextAccessor& tables, const MenuDeckAccessor& menu,
                                               RecipeContextAccessor& recipes)
    : economicData_(economicData),
      world_(world),
      clock_(clock),
      workers_(workers),
      tables_(tables),
      menu_(menu),
      recipes_(recipes),
      isNewestWorld_(!universeState.unlockedWorlds.empty() &&
                     universeState.unlockedWorlds.back() == world.WorldIdentifier()) {}

float MissionOfflineAccessor::GetOfflineMinutes() const {
  if (isNewestWorld_) return 0;
  // A last log-out that lies after the present clock time would give negative hours, so it counts
  // as no absence.
  float hours = std::max(HoursBetween(LastLogOut(world_, clock_), clock_.steadyUtc()), 0.f);
  // With a coefficient of 0.5, two hours away count as 60 minutes.
  return economicData_.trucks.incomeCoeff * hours * 60;
}

float MissionOfflineAccessor::CookPerMin(int waiterCount, int cookCount, int tableCount) {
  return float(waiterCount + cookCount + DishesOfTables(tableCount));
}

// Waiters beyond the number of tables add nothing, and each cook can look after two tables. With 3
// waiters, 2 cooks and 8 tables, 4 tables are in use: 8 dishes, 3 for the waiters and 2 extra make
// 13, below the cap of 20. Without cooks the cap makes the result 0.
float MissionOfflineAccessor::ServePerMin(int waiterCount, int cookCount, int tableCount) {
  const int waiters = std::min(waiterCount, tableCount), tables = std::min(2 * cookCount, tableCount);
  const int extra = std::min({2 * tables, cookCount, 2 * waiters});
  return float(std::min(DishesOfTables(tables) + waiters + extra, 10 * cookCount));
}

float MissionOfflineAccessor::ServingRate() const {
  return ServePerMin(workers_.GetOwnedWaiterCount(), workers_.GetOwnedCookCount(), tables_.GetUnlockedTableCount());
}

int MissionOfflineAccessor::GetServeCustomerPerMin() const {
  // The product is a float that can outgrow an int after a long absence, and a plain cast would
  // then be undefined.
  return saturate<int>(GetOfflineMinutes() * ServingRate());
}

int MissionOfflineAccessor::GetCookPerMinute(const std::string& recipeIdentifier) const {
  if (!contains(menu_.RecipesAtDeck(), recipeIdentifier)) return 0;
  return saturate<int>(GetOfflineMinutes() * CookPerMin(workers_.GetOwnedWaiterCount(), workers_.GetOwnedCookCount(),
                                                        tables_.GetUnlockedTableCount()));
}

zeph::BigNum MissionOfflineAccessor::GetServeValuePerMin() const {
  const auto& deck = menu_.RecipesAtDeck();
  // Leaves before the division by the size of the deck.
  if (deck.empty()) return 0;
  zeph::BigNum sum;
  for (auto& recipe : deck) sum += recipes_.Get(recipe).GetCurrentFinalOrderPrice().Amount();
  // Each dish on the deck weighs the same in the average: prices of 10 and 30 at a rate of 13
  // bring 260 a minute.
  return sum.Divide(double(deck.size())) * double(ServingRate());
}

}  // namespace ladle::world
