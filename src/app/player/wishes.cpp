#include "app/player/wishes.hpp"

#include <set>

#include "app/player/errands.hpp"
#include "app/player/forecast.hpp"
#include "app/player/player.hpp"
#include "game/data/values/ingredient.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/accessors/tables_accessor.hpp"
#include "game/economy/unlocks/unlock_timer_accessors.hpp"
#include "game/presentation/canvases/unlock_popup_data.hpp"
#include "game/presentation/cells/hc_spend_ui.hpp"
#include "game/world_core/level_accessor.hpp"
#include "kernel/text.hpp"

namespace ladle::player {

using namespace world;

namespace {

double gemsInPlaceOf(const Player& player, const CurrencyValue& price) {
  return CalculateHCAmount({price}, 0, player.get<UpgradeUnlockAccessor>().UnlockCoefficients());
}

void addStaffAndTables(Player& player, const Forecast& present, std::vector<Wish>& wishes) {
  auto add = [&](UnlockableType kind, const std::string& name, const CurrencyValue& price, double Forecast::* number) {
    Forecast more = present;
    more.*number += 1;
    auto buy = [&player, kind, what = name + " " + toText(int(more.*number))] { buyAtPlus(player, kind, what); };
    wishes.push_back({{price, buy, gemsInPlaceOf(player, price)}, amountOf(price), more.income()});
  };
  auto& workers = player.get<WorkersContextAccessor>();
  if (!workers.AllCooksPurchased() && workers.IsWorldLevelEnoughForCook(workers.GetOwnedCookCount()) &&
      !isOnItsWay(player, UnlockType::Chef, "static"))
    add(UnlockableType::Cook, "cook", workers.GetCurrentCookPurchasePrice(), &Forecast::cooks);
  if (!workers.AllWaitersPurchased() && workers.IsWorldLevelEnoughForWaiter(workers.GetOwnedWaiterCount()) &&
      !isOnItsWay(player, UnlockType::Waiter, "static"))
    add(UnlockableType::Waiter, "waiter", workers.GetCurrentWaiterPurchasePrice(), &Forecast::waiters);

  auto& tables = player.get<TablesContextAccessor>();
  const int table = tables.GetUnlockedTableCount();
  if (tables.IsTableIdValid(table) && tables.IsWorldLevelEnoughForTable(table) &&
      !isOnItsWay(player, UnlockType::Table, toText(table)))
    add(UnlockableType::Table, "table", tables.GetUnlockPrice(table), &Forecast::tables);
}

void addNewDishes(Player& player, const Forecast& present, std::vector<Wish>& wishes) {
  for (const RecipeAccessor* recipe : player.get<RecipeContextAccessor>().GetAllLockedRecipes()) {
    const std::vector<Step> steps = stepsTo(player, *recipe);
    if (steps.empty()) continue;
    // As it is, or brought to the first leap of its price
    for (int level : {recipe->CurrentLevelState(), recipe->GetNextThresholdState()})
      wishes.push_back({steps.front(), costOf(steps) + costUpTo(*recipe, level),
                        present.with({recipe, amountOf(recipe->GetFinalOrderPriceForLevel(level))}).income()});
  }
}

void addUpgrades(Player& player, const Forecast& present, std::vector<Wish>& wishes) {
  for (std::size_t i = 0; i < present.menu.size(); ++i) {
    const RecipeAccessor& recipe = *present.menu[i].recipe;
    if (recipe.CurrentLevelState() >= recipe.LevelStateCount()) continue;
    // One level more, or all up to the next leap of the price
    const int leap = recipe.ReachedMaxThreshold() ? recipe.LevelStateCount() : recipe.GetNextThresholdState();
    for (int level : {recipe.CurrentLevelState() + 1, leap}) {
      Forecast better = present;
      better.menu[i].price = amountOf(recipe.GetFinalOrderPriceForLevel(level));
      wishes.push_back({upgradeOf(player, recipe), costUpTo(recipe, level), better.income()});
    }
  }
  player.get<ProductContextAccessor>().ForAllProductAccessors([&](ProductAccessor& product) {
    if (!product.IsUnlocked() || product.ReachedMaxUpgrade()) return;
    Forecast better = present;
    better.production[product.Identifier()] = product.GetNextProduction();
    wishes.push_back({upgradeOf(player, product), amountOf(product.GetCurrentUpgradePrice()), better.income()});
  });
}

/// Gathers what has to be bought, each thing once and after all that it needs.
class ShoppingList {
 public:
  explicit ShoppingList(Player& player) : player_(player) {}

  void add(const RecipeAccessor& recipe) {
    for (auto& before : recipe.PrerequisiteRecipes())
      if (auto& other = player_.get<RecipeContextAccessor>().Get(before); !other.IsUnlocked()) add(other);
    for (auto& ingredient : recipe.IngredientProducts()) addProduct(ingredient.productIdentifier);
    put(UnlockType::Recipe, recipe, amountOf(recipe.UnlockHCCost()),
        [&player = player_, &recipe] { unlock(player, recipe); });
  }
  std::vector<Step> steps() const { return isPossible_ ? steps_ : std::vector<Step>(); }

  void addProduct(const std::string& identifier) {
    const ProductAccessor& product = player_.get<ProductContextAccessor>().Get(identifier);
    if (product.IsUnlocked()) return;
    const ProductLineAccessor& line = player_.get<ProductLineContextAccessor>().Get(product.BelongingProductLine());
    addLinesUpTo(line);
    for (auto& other : product.ProductDependenciesForUnlock()) addProduct(other);
    if (line.ProducedProducts().front() != identifier)  // the first one comes with the line
      put(UnlockType::Product, product, amountOf(product.UnlockHCCost()),
          [&player = player_, &product] { unlock(player, product); });
  }

 private:
  /// The hall offers its lines one after the other.
  void addLinesUpTo(const ProductLineAccessor& last) {
    auto& lines = player_.get<ProductLineContextAccessor>();
    for (const std::string& identifier : lines.GetAllProductLineIdentifiers()) {
      if (const ProductLineAccessor& line = lines.Get(identifier); !line.IsUnlocked()) {
        isPossible_ &= player_.get<LevelAccessor>().Level() >= line.UnlockLevel();
        put(UnlockType::ProductLine, line, gemsInPlaceOf(player_, line.UnlockPrice()),
            [&player = player_, identifier] { buyAtPlus(player, UnlockableType::ProductLineUnlock, identifier); });
      }
      if (identifier == last.Identifier()) return;
    }
  }

  void put(UnlockType type, const auto& item, double gems, std::function<void()> buy) {
    if (!listed_.emplace(type, item.Identifier()).second) return;
    isPossible_ &= !isOnItsWay(player_, type, item.Identifier());
    steps_.push_back({item.UnlockPrice(), std::move(buy), gems});
  }

  Player& player_;
  std::set<std::pair<UnlockType, std::string>> listed_;
  std::vector<Step> steps_;
  bool isPossible_ = true;
};

}  // namespace

std::vector<Wish> wishesOf(Player& player) {
  const Forecast present(player);
  std::vector<Wish> wishes;
  addStaffAndTables(player, present, wishes);
  addNewDishes(player, present, wishes);
  addUpgrades(player, present, wishes);
  for (const Habit* habit : player.habits()) habit->addWishes(player, present, wishes);
  return wishes;
}

std::vector<Step> stepsTo(Player& player, const RecipeAccessor& recipe) {
  ShoppingList list(player);
  list.add(recipe);
  return list.steps();
}

std::vector<Step> stepsTo(Player& player, const ProductAccessor& product) {
  ShoppingList list(player);
  list.addProduct(product.Identifier());
  return list.steps();
}

double costOf(const std::vector<Step>& steps) {
  double cost = 0;
  for (auto& step : steps) cost += amountOf(step.price);
  return cost;
}

double costUpTo(const RecipeAccessor& recipe, int level) {
  double cost = 0;
  for (int done = recipe.CurrentLevelState(); done < level; ++done)
    cost += amountOf(recipe.GetUpgradePriceOfLevel(done));
  return cost;
}

Step upgradeOf(Player& player, const RecipeAccessor& recipe) {
  return {recipe.GetCurrentUpgradePrice(), [&] { upgrade(player, recipe); }};
}

Step upgradeOf(Player& player, const ProductAccessor& product) {
  return {product.GetCurrentUpgradePrice(), [&] { upgrade(player, product); }};
}

}  // namespace ladle::player
