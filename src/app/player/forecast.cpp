#include "app/player/forecast.hpp"

#include <algorithm>
#include <cmath>
#include <set>

#include "app/player/player.hpp"
#include "game/data/economic_data.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/accessors/tables_accessor.hpp"
#include "game/economy/service/customer_accessor.hpp"

namespace ladle::player {

using namespace world;

namespace {

/// Seconds for what people do, as it is in the room on the average.
constexpr double toTable = 3, takingOrder = 4.2, delivering = 4.6, betweenDishes = 0.3;
constexpr double dishesOfAParty = 2, whenDemandIsUnmet = 0.6;
constexpr std::size_t placesOnMenu = 4;

}  // namespace

Forecast::Forecast(const Player& player)
    : guests(player.get<CustomerAccessor>().CurrentSpawnPerMin()),
      tables(player.get<TablesContextAccessor>().GetUnlockedTableCount()),
      waiters(player.get<WorkersContextAccessor>().GetOwnedWaiterCount()),
      cooks(player.get<WorkersContextAccessor>().GetOwnedCookCount()),
      eatingTime(player.get<TablesContextAccessor>().GetEatingTime()) {
  player.get<ProductContextAccessor>().ForAllProductAccessors(
      [&](ProductAccessor& product) { production[product.Identifier()] = product.GetCurrentProduction(); });
  for (auto& identifier : player.get<MenuDeckAccessor>().RecipesAtDeck()) {
    RecipeAccessor& recipe = player.get<RecipeContextAccessor>().Get(identifier);
    menu.push_back({&recipe, amountOf(recipe.GetCurrentFinalOrderPrice())});
  }
  auto& factors = player.get<const EconomicData>().passiveBoostData.synergyBoostData;
  synergy.assign(factors.begin(), factors.end());
  for (const Habit* habit : player.habits()) habit->addDemands(player, *this);
}

double Forecast::income() const {
  if (menu.empty()) return 0;
  const double portions = dishesOfAParty, share = portions / double(menu.size());
  double cooking = 0;
  for (auto& dish : menu) cooking += share * (dish.recipe->PreparationTime() + betweenDishes);
  double serving = takingOrder + delivering;
  double parties =
      std::cbrt(1 / (std::pow(guests, -3) + std::pow(waiters * 60 / serving, -3) + std::pow(cooks * 60 / cooking, -3) +
                     std::pow(tables * 60 / (toTable + serving + cooking + eatingTime), -3)));

  std::map<std::string, double> demand;
  for (auto& dish : menu)
    for (auto& ingredient : dish.recipe->IngredientProducts())
      demand[ingredient.productIdentifier] += parties * share * ingredient.amount;
  double income = 0;
  std::set<std::string> categories;
  for (auto& dish : menu) {
    double enough = 1;
    for (auto& ingredient : dish.recipe->IngredientProducts()) {
      const std::string& product = ingredient.productIdentifier;
      enough = std::min(enough, std::pow(1 + std::pow(demand[product] / production.at(product), 4), -0.25));
    }
    income += parties * share * enough * dish.price;
    categories.insert(dish.recipe->RecipeCategory());
  }
  if (categories.size() >= 2 && categories.size() - 2 < synergy.size()) income *= synergy[categories.size() - 2];
  for (auto& demanded : demands)
    if (std::ranges::none_of(menu, demanded)) income *= whenDemandIsUnmet;
  return income;
}

Forecast Forecast::with(const Dish& dish) const {
  Forecast best = *this;
  if (menu.size() < placesOnMenu) {
    best.menu.push_back(dish);
    return best;
  }
  double most = -1;
  for (std::size_t i = 0; i < menu.size(); ++i) {
    Forecast other = *this;
    other.menu[i] = dish;
    if (double earned = other.income(); earned > most) {
      most = earned;
      best = std::move(other);
    }
  }
  return best;
}

}  // namespace ladle::player
