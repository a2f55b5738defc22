/*
 * Plays the economy greedily: it estimates the income of the restaurant as it stands, estimates it
 * again for each thing that could be bought, and buys the one that pays for itself soonest. Look
 * drives this in rounds of opening what is ready, choosing the menu and buying, until a round buys
 * nothing. Present copies the state of the world into a Guess, and the Add methods change copies
 * of it to fill in the income of each Wish. Nothing is kept between rounds but the list of
 * purchases, so plans are made afresh from the world each time.
 */
#include "app/rehearsal/thrifty_player.hpp"

#include <algorithm>
#include <cmath>
#include <limits>
#include <set>

#include "app/rehearsal/paper_service.hpp"
#include "game/data/economic_data.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/accessors/tables_accessor.hpp"
#include "game/economy/service/customer_accessor.hpp"
#include "game/economy/unlocks/unlock_accessor.hpp"
#include "game/economy/unlocks/unlock_timer_accessors.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/menu_deck_controller.hpp"
#include "game/world_core/interfaces/unlock_timer_controller.hpp"
#include "game/world_core/level_accessor.hpp"
#include "kernel/clock.hpp"
#include "kernel/container.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::rehearsal {

using namespace world;

// Below this number a dish is simply added to the menu; from it on, a new dish has to replace
// another.
static constexpr std::size_t placesOnMenu = 4;
static constexpr int screen = 0;  // none: purchases tell analytics where they were made

// Numbers are held by value, so a copy can be changed to ask "what if" without touching the world.
// The recipes and the synergy data are only pointed to.
struct ThriftyPlayer::Guess {
  struct Dish {
    RecipeAccessor* recipe;
    double price;
  };

  double guests = 0, tables = 0, waiters = 0, cooks = 0, eatingTime = 0;
  std::map<std::string, double> production;  // a minute
  std::vector<Dish> menu;
  const PassiveBoostEconomicData* synergy = nullptr;

  /// A minute. The scarcest thing decides, but the others are felt as well.
  double Income() const {
    // An empty menu would make the share below a division by zero.
    if (menu.empty()) return 0;
    // How many portions of each dish a party orders on average: with 2 dishes a party and 4 on the
    // menu, 0.5. The cooking time summed from it is thus the cook's work for one whole party.
    const double portions = PaperService::dishes, share = portions / double(menu.size());
    double cooking = 0;
    for (auto& dish : menu) cooking += share * (dish.recipe->PreparationTime() + PaperService::betweenDishes);
    double serving = PaperService::takingOrder + PaperService::delivering;
    // A smooth minimum of four rates in parties a minute: guests arriving, and what waiters, cooks
    // and tables can handle. Four rates of 10 give about 6.3, while one of 10 beside three of 100
    // gives nearly 10. A rate of 0 becomes infinite under the power of -3, so the result is 0.
    double parties = std::cbrt(
        1 / (std::pow(guests, -3) + std::pow(waiters * 60 / serving, -3) + std::pow(cooks * 60 / cooking, -3) +
             std::pow(tables * 60 / (PaperService::toTable + serving + cooking + eatingTime), -3)));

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
        // The share of orders that the production can supply, again with a soft edge: about 0.98
        // at half the production, 0.84 when demand equals it, 0.49 at twice as much. The scarcest
        // ingredient decides for the dish. Every product of a recipe needs an entry in production,
        // since at throws without one.
        enough = std::min(enough, std::pow(1 + std::pow(demand[product] / production.at(product), 4), -0.25));
      }
      income += parties * share * enough * dish.price;
      categories.insert(dish.recipe->RecipeCategory());
    }
    auto& factors = synergy->synergyBoostData;
    // Two categories take the first factor, three the second. The test for at least 2 comes first
    // because the subtraction is unsigned and would wrap around; beyond the end of the list there
    // is no boost.
    if (categories.size() >= 2 && categories.size() - 2 < factors.size()) income *= factors[categories.size() - 2];
    return income;
  }

  /// With another dish on the menu, in the place of the one that is missed least.
  Guess With(const Dish& dish) const {
    Guess best = *this;
    if (menu.size() < placesOnMenu) {
      best.menu.push_back(dish);
      return best;
    }
    // Below any income, so that a dish is replaced even when every choice earns 0.
    double most = -1;
    for (std::size_t i = 0; i < menu.size(); ++i) {
      Guess other = *this;
      other.menu[i] = dish;
      if (double income = other.Income(); income > most) {
        most = income;
        best = std::move(other);
      }
    }
    return best;
  }
};

static double amountOf(const CurrencyValue& value) {
  return value.Amount().ToFloat();
}

// The starting time is read through clock_, which therefore has to be declared before begin_.
ThriftyPlayer::ThriftyPlayer(Container& world) : world_(world), clock_(world.get<Clock>()), begin_(clock_.time()) {}

void ThriftyPlayer::Look() {
  // The reward of a level waits for the popup before it.
  if (auto& canvases = world_.get<IUICanvasManager>(); canvases.IsAnyPopupOpen()) canvases.CloseAllCanvases(true);
  // Each purchase can change what is ready, which menu is best and what the next wish is worth, so
  // all of it is looked at again after every one.
  do {
    OpenWhatIsReady();
    ChooseMenu();
  } while (BuyTheBest());
}

bool ThriftyPlayer::BuyTheBest() {
  const std::string& money = world_.get<const EconomicData>().currencyDefinitionData.softCurrency;
  EconomyAccessor& purse = world_.get<EconomyContextAccessor>().Get(money);
  const zeph::BigNum balance = purse.CurrentAmount();
  const double income = Present().Income();

  // Minutes until it has paid for itself, those of saving up included
  auto patience = [&](const Wish& wish) {
    double gain = wish.income - income;
    if (gain <= 0) return std::numeric_limits<double>::infinity();
    // Time to save up the missing money at today's income, plus time for the gain to return the
    // whole cost. With 40 in hand, an income of 10, a cost of 100 and a new income of 15, that is
    // 60 / 10 + 100 / 5 = 26 minutes. The lower bound keeps an income of 0 from dividing by zero.
    return std::max(0.0, wish.cost - balance.ToFloat()) / std::max(income, 1e-3) + wish.cost / gain;
  };
  auto wishes = Wishes();
  auto best =
      std::min_element(wishes.begin(), wishes.end(), [&](auto& a, auto& b) { return patience(a) < patience(b); });
  // If the best wish cannot be afforded yet, nothing else is bought instead: the money is saved
  // for it. Only the price of its first step has to be there, not the whole cost.
  if (best == wishes.end() || std::isinf(patience(*best)) || !purse.CanAffordPurchase(best->price.Amount()))
    return false;
  best->buy();
  // Without this a refused purchase would be written down, and Look would try it again without
  // end. A price of 0 leaves the balance alone even when it succeeds, so it is exempt.
  if (purse.CurrentAmount() == balance && best->price.Amount() > 0) return false;  // it was refused
  purchases_.push_back({clock_.time() - begin_, best->what, best->price, world_.get<LevelAccessor>().Level()});
  return true;
}

ThriftyPlayer::Guess ThriftyPlayer::Present() {
  Guess guess;
  auto& workers = world_.get<WorkersContextAccessor>();
  auto& tables = world_.get<TablesContextAccessor>();
  guess.guests = world_.get<CustomerAccessor>().CurrentSpawnPerMin();
  guess.tables = tables.GetUnlockedTableCount();
  guess.waiters = workers.GetOwnedWaiterCount();
  guess.cooks = workers.GetOwnedCookCount();
  guess.eatingTime = tables.GetEatingTime();
  guess.synergy = &world_.get<const EconomicData>().passiveBoostData;
  world_.get<ProductContextAccessor>().ForAllProductAccessors(
      [&](ProductAccessor& product) { guess.production[product.Identifier()] = product.GetCurrentProduction(); });
  auto& recipes = world_.get<RecipeContextAccessor>();
  for (auto& identifier : world_.get<MenuDeckAccessor>().RecipesAtDeck()) {
    RecipeAccessor& recipe = recipes.Get(identifier);
    guess.menu.push_back({&recipe, amountOf(recipe.GetCurrentFinalOrderPrice())});
  }
  return guess;
}

std::vector<ThriftyPlayer::Wish> ThriftyPlayer::Wishes() {
  std::vector<Wish> wishes;
  AddStaffAndTables(wishes);
  AddRecipes(wishes);
  AddUpgrades(wishes);
  return wishes;
}

void ThriftyPlayer::AddStaffAndTables(std::vector<Wish>& wishes) {
  const Guess present = Present();
  // Raises one count of a copied Guess by one, chosen through the member pointer. The buy function
  // runs after this method has returned, so it may hold accessors and copied numbers, but no
  // locals by reference.
  auto add = [&](const std::string& what, const CurrencyValue& price, double Guess::* number, auto buy) {
    Guess more = present;
    more.*number += 1;
    wishes.push_back({what, price, buy, amountOf(price), more.Income()});
  };
  auto& workers = world_.get<WorkersContextAccessor>();
  // Counted from 0, the number owned is also the index of the next one to buy: with 2 cooks, index
  // 2 is asked for and the wish is called "cook 3".
  int cook = workers.GetOwnedCookCount(), waiter = workers.GetOwnedWaiterCount();
  if (!workers.AllCooksPurchased() && workers.IsWorldLevelEnoughForCook(cook) &&
      !IsOnItsWay(UnlockType::Chef, "static"))
    add("cook " + toText(cook + 1), workers.GetCurrentCookPurchasePrice(), &Guess::cooks,
        [&workers] { workers.AttemptCookPurchase(screen); });
  if (!workers.AllWaitersPurchased() && workers.IsWorldLevelEnoughForWaiter(waiter) &&
      !IsOnItsWay(UnlockType::Waiter, "static"))
    add("waiter " + toText(waiter + 1), workers.GetCurrentWaiterPurchasePrice(), &Guess::waiters,
        [&workers] { workers.AttemptWaiterPurchase(screen); });

  auto& tables = world_.get<TablesContextAccessor>();
  int table = tables.GetUnlockedTableCount();
  if (tables.IsTableIdValid(table) && tables.IsWorldLevelEnoughForTable(table) &&
      !IsOnItsWay(UnlockType::Table, toText(table)))
    add("table " + toText(table + 1), tables.GetUnlockPrice(table), &Guess::tables,
        [&tables, table] { tables.AttemptToPurchaseTable(table, screen); });
}

void ThriftyPlayer::AddUpgrades(std::vector<Wish>& wishes) {
  const Guess present = Present();
  for (std::size_t i = 0; i < present.menu.size(); ++i) {
    RecipeAccessor& recipe = *present.menu[i].recipe;
    const int level = recipe.CurrentLevelState();
    auto buy = [&recipe] { recipe.AttemptUpgrade(1); };
    double cost = 0;
    // One level more, or all up to the next leap of the price
    const int leap = recipe.ReachedMaxThreshold() ? recipe.LevelStateCount() : recipe.GetNextThresholdState();
    // Yields a wish for the next level and one for the leap, with the cost summed on the way. From
    // level 3 with a leap at 6, these are 4 at the price of one step and 6 at the price of three.
    // So a dear level can still be worth it for the leap behind it.
    for (int next = level + 1; next <= leap; ++next) {
      cost += amountOf(recipe.GetUpgradePriceOfLevel(next - 1));
      if (next != level + 1 && next != leap) continue;
      Guess better = present;
      better.menu[i].price = amountOf(recipe.GetFinalOrderPriceForLevel(next));
      // The price and the purchase are those of a single level even when cost and income reach to
      // the leap; the rest is weighed again in later rounds.
      wishes.push_back({recipe.Identifier() + " to level " + toText(level + 1), recipe.GetCurrentUpgradePrice(), buy,
                        cost, better.Income()});
    }
  }
  world_.get<ProductContextAccessor>().ForAllProductAccessors([&](ProductAccessor& product) {
    if (!product.IsUnlocked() || product.ReachedMaxUpgrade()) return;
    Guess better = present;
    better.production[product.Identifier()] = product.GetNextProduction();
    wishes.push_back({product.Identifier() + " to level " + toText(product.CurrentLevelState() + 1),
                      product.GetCurrentUpgradePrice(), [&product] { product.AttemptUpgrade(); },
                      amountOf(product.GetCurrentUpgradePrice()), better.Income()});
  });
}

void ThriftyPlayer::AddRecipes(std::vector<Wish>& wishes) {
  const Guess present = Present();
  auto& products = world_.get<ProductContextAccessor>();
  auto& lines = world_.get<ProductLineContextAccessor>();
  const int level = world_.get<LevelAccessor>().Level();

  for (RecipeAccessor* recipe : world_.get<RecipeContextAccessor>().GetAllLockedRecipes()) {
    // All that has to be bought for it, in this order
    std::vector<Wish> steps;
    bool isPossible = recipe->PrerequisitesFulfilled();
    auto need = [&](UnlockType type, const std::string& identifier, const CurrencyValue& price, auto buy) {
      // Ingredients may share a line or a dependency, which must be paid for only once.
      if (std::any_of(steps.begin(), steps.end(), [&](auto& step) { return step.what == identifier; })) return;
      isPossible &= !IsOnItsWay(type, identifier);
      steps.push_back({identifier, price, buy});
    };
    std::function<void(const std::string&)> needProduct = [&](const std::string& identifier) {
      ProductAccessor& product = products.Get(identifier);
      if (product.IsUnlocked()) return;
      ProductLineAccessor& line = lines.Get(product.BelongingProductLine());
      if (!line.IsUnlocked()) {
        isPossible &= level >= line.UnlockLevel();
        need(UnlockType::ProductLine, line.Identifier(), line.UnlockPrice(),
             [&line] { line.AttemptUnlockProductLine(screen); });
      }
      // Dependencies are added before the product itself and after its line, so the steps stand in
      // an order in which they can be bought.
      for (auto& other : product.ProductDependenciesForUnlock()) needProduct(other);
      if (line.ProducedProducts().front() != identifier)  // the first one comes with the line
        need(UnlockType::Product, identifier, product.UnlockPrice(), [&product] { product.AttemptPurchase(); });
    };
    for (auto& ingredient : recipe->IngredientProducts()) needProduct(ingredient.productIdentifier);
    need(UnlockType::Recipe, recipe->Identifier(), recipe->UnlockPrice(), [recipe] { recipe->AttemptPurchase(); });
    if (!isPossible) continue;

    // The recipe itself is a step, so there is a first one. The wish buys only that, but is judged
    // by the cost of all steps and the income of the finished dish.
    Wish wish = steps.front();
    for (auto& step : steps) wish.cost += amountOf(step.price);
    // As it is, or brought to the first leap of its price
    for (int next : {recipe->CurrentLevelState(), recipe->GetNextThresholdState()}) {
      // In the first pass this adds nothing; in the second it adds the upgrades up to the leap to
      // the cost already summed. From level 1 to a leap at 3, those are the prices of levels 1 and
      // 2.
      for (int done = recipe->CurrentLevelState(); done < next; ++done)
        wish.cost += amountOf(recipe->GetUpgradePriceOfLevel(done));
      wish.income = present.With({recipe, amountOf(recipe->GetFinalOrderPriceForLevel(next))}).Income();
      wishes.push_back(wish);
    }
  }
}

bool ThriftyPlayer::IsOnItsWay(UnlockType type, const std::string& identifier) const {
  // The same key is looked for among running timers and among what waits to be opened, since in
  // either case it must not be bought again.
  const std::string key = UnlockableEventKeyGenerator::Generate(type, identifier);
  return world_.get<IUnlockTimerController>().HasIdentifier(key) ||
         world_.get<UnlockReadyAccessor>().HasIdentifier(key);
}

void ThriftyPlayer::OpenWhatIsReady() {
  auto& waiting = world_.get<UnlockReadyAccessor>().GetAllReadyToUnlocks();
  // Goes through a copy of the keys, as unlocking may change the collection they come from.
  for (auto& key : std::vector<std::string>(waiting.begin(), waiting.end()))
    world_.get<UnlockAccessor>().AttemptUnlock(key);
}

void ThriftyPlayer::ChooseMenu() {
  for (RecipeAccessor* recipe : world_.get<RecipeContextAccessor>().GetAllUnlockedRecipes()) {
    // Taken anew for every recipe, because the one before may have changed the menu.
    const Guess present = Present();
    if (recipe->IsOnDeck()) continue;
    if (present.menu.size() < placesOnMenu) {
      world_.get<IMenuDeckController>().AddToMenuDeck(recipe->Identifier());
      continue;
    }
    const Guess other = present.With({recipe, amountOf(recipe->GetCurrentFinalOrderPrice())});
    // A swap has to bring more than 1 percent: from an income of 100, 101 is not enough. This
    // keeps dishes of nearly equal worth from changing places again and again.
    if (other.Income() <= present.Income() * 1.01) continue;
    auto added = std::find_if(other.menu.begin(), other.menu.end(), [&](auto& dish) { return dish.recipe == recipe; });
    // With puts the new dish in the very place of the old one, so its index there finds the dish
    // to remove in the present menu.
    auto& replaced = present.menu[std::size_t(added - other.menu.begin())];
    world_.get<MenuDeckAccessor>().RequestDeckChange(recipe->Identifier(), replaced.recipe->Identifier());
  }
}

}  // namespace ladle::rehearsal
