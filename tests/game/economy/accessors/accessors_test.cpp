// What the restaurant's accessors answer, and when they tell of changes.
#include <climits>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/accessors/recipe_theme_accessor.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/accessors/tables_accessor.hpp"
#include "game/economy/accessors/vip_boost_accessor.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/economy/boosts/revenue_boost.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/exceptions.hpp"
#include "game/world_core/interfaces/controllers/currency_controller.hpp"
#include "game/world_core/interfaces/controllers/stock_boost_stock_controller.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "game/world_core/level_accessor.hpp"
#include "game/world_core/reward_accessor.hpp"
#include "support/test_world.hpp"

using namespace ladle;
using namespace ladle::world;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// Five recipes of four kinds; "burger" is unlocked and on the menu. Three products on two lines, the second of which
/// opens at level 3.
struct Accessors : testing::Test, TestWorld {
  // Fills in the data but leaves Start() to each test, so that a test can first change prices,
  // unlocks or the menu and see how the accessors begin with them.
  Accessors() {
    std::vector<std::string> kinds{"FastFood", "Soup", "Salad", "Meal", "FastFood"};
    for (std::string id : {"burger", "soup", "salad", "pie", "fries"}) {
      auto& recipe = economy.recipes.emplace_back();
      recipe.identifier = id;
      recipe.levelStateCount = 50;
      // The lists by threshold run parallel to this one: level 10 reaches the second entry, and so
      // the second multiplier and the second reward below.
      recipe.thresholds = {1, 10, 25, 50};
      recipe.unlockPrice = {"SC", 100};
      // The recipe has just been added, so the size less one is its own index. "burger" and
      // "fries" share a kind, which matters where the menu is paid for its variety.
      recipe.recipeCategory = kinds[economy.recipes.size() - 1];
      recipe.orderPriceFunction = {"10", 1.05f, "SC"};
      recipe.upgradeFunction = {"20", 1.1f, "SC"};
      recipe.orderPriceMultiplierByThreshold = {1, 2, 2, 3};
      recipe.currencyRewardByThreshold = {{"HC", 0}, {"HC", 2}, {"HC", 5}, {"HC", 10}};
      recipe.ingredientProducts = {{"bun", 1}, {"leek", 2}};
      state.persistentRecipeData.Add({id, id == "burger"});
    }
    economy.recipes[2].prerequisiteRecipes = {"burger", "soup"};
    for (std::string id : {"bun", "dough", "leek"}) {
      auto& product = economy.products.emplace_back();
      product.identifier = id;
      product.levelStateCount = 3;
      product.thresholds = {1, 2, 3};
      product.stockByThreshold = {10, 12, 14};
      // The 0 in the middle is deliberate input: a product test below expects a production of 1 at
      // that level.
      product.productionPerThreshold = {20, 0, 24};
      product.upgradeFunction = {"1000", 2, "SC"};
      state.persistentProductData.Add({id, id == "bun", 1, 10});
    }
    economy.products[2].productDependencyForUnlock = {"bun", "dough"};
    economy.productLines = {{"bakery", {"bun", "dough"}, {"SC", 0}, {}, 1}, {"garden", {"leek"}, {"SC", 500}, {}, 3}};
    state.persistentProductLineData = {{"bakery", true}, {"garden", false}};
    economy.boostsConfig.boostedGourmetPriceMultiplier = 0.5f;
    economy.boostsConfig.boostedProductSalePriceMultiplier = 0.5f;
    economy.vipBoost.vipBoostOrderPriceMultiplier = 2;
    economy.passiveBoostData = {{1.1f, 1.25f, 1.5f}, false};
    state.recipesAtDeck = {"burger"};
  }

  RecipeAccessor& Recipe(const std::string& id) { return Get<RecipeContextAccessor>().Get(id); }
  ProductAccessor& Product(const std::string& id) { return Get<ProductContextAccessor>().Get(id); }
  // Writing through this reference changes the saved level without firing a signal, so listeners
  // do not hear of it; accessors read the new level when they are next asked.
  int& Level(const std::string& recipe) { return state.persistentRecipeData.Find(recipe)->currentLevelState; }
  // The flag is set before the event is fired, because listeners look at the saved state while
  // they handle it.
  void Unlock(const std::string& recipe) {
    state.persistentRecipeData.Find(recipe)->isUnlocked = true;
    container.signals().fireAbstract(RecipeUnlockedEvent{recipe});
  }
  // As with Unlock, the new menu has to be in place before the signal goes out.
  void Put(std::vector<std::string> recipes) {
    state.recipesAtDeck = std::move(recipes);
    container.signals().fire(MenuDeckChangedEvent());
  }
  // Amounts carry their own scale, so they are aligned to 0 before the value is read and rounded
  // to two decimals, which lets the tests compare with plain numbers.
  static double Cents(const CurrencyValue& value) { return std::round(value.Amount().Align(0).Value() * 100) / 100; }
};

TEST_F(Accessors, GuestsPayByLevelThresholdsAndBoosts) {
  Start();
  RecipeAccessor& burger = Recipe("burger");
  // The price is 10 * 1.05^level times the multipliers of all thresholds reached so far. Level 9
  // gives 15.51; level 10 gives 16.29 * 2 = 32.58; level 25 gives 33.86 * 2 * 2 = 135.45.
  for (auto [level, price] : {std::pair(1, 10.5), {9, 15.51}, {10, 32.58}, {25, 135.45}}) {
    Level("burger") = level;
    EXPECT_EQ(Cents(burger.GetCurrentFinalOrderPrice()), price) << level;
    EXPECT_EQ(Cents(burger.GetFinalOrderPriceWithBoosts(VipPrice::No)), price) << level;
  }
  Level("burger") = 10;
  for (std::string id : {"soup", "salad"}) Unlock(id);
  Put({"burger", "soup"});
  Get<RevenueBoostAccessor>().AddDurationToRevenueWithDuration(1);
  // The revenue boost and the VIP place double the price once each: 32.58 * 4 = 130.31, worked out
  // before rounding. The menu has two kinds, which adds the factor 1.1 as soon as synergy is
  // enabled: 143.34.
  EXPECT_EQ(Cents(burger.GetFinalOrderPriceWithBoosts(VipPrice::Yes)), 130.31);
  economy.passiveBoostData.synergyBoostEnabled = true;
  EXPECT_EQ(Cents(burger.GetFinalOrderPriceWithBoosts(VipPrice::Yes)), 143.34);
  // One second more than an hour ends the revenue boost. Without it and without the VIP place,
  // 32.58 * 1.1 = 35.84 is left.
  loop.run(3601);
  EXPECT_EQ(Cents(burger.GetFinalOrderPriceWithBoosts(VipPrice::No)), 35.84);
}

TEST_F(Accessors, AMultiplierIsRoundedToTwoDecimals) {
  economy.recipes[0].orderPriceMultiplierByThreshold = {1.333f, 1.5f, 1, 1};
  Start();
  // 1.333 * 1.5 is 1.9995, which becomes 2. Level 0 lies below the first threshold, so not even
  // the first multiplier counts and the answer is 1.
  EXPECT_EQ(Recipe("burger").GetOrderPriceMultiplierForLevelState(10), 2);
  EXPECT_EQ(Recipe("burger").GetOrderPriceMultiplierForLevelState(0), 1);
}

TEST_F(Accessors, TellHowFarTheMoneyGoes) {
  Start();
  RecipeAccessor& burger = Recipe("burger");
  Level("burger") = 8;
  // From level 8 the next steps cost 20 * 1.1^8 = 42.87 and 20 * 1.1^9 = 47.16. 60 pays for the
  // first one alone, which leads to level 9, while the 90.04 set below covers both, 90.03, and so
  // reaches the threshold at 10.
  SetBalance("SC", 60);
  EXPECT_EQ(Cents(burger.GetCurrentUpgradePrice()), 42.87);
  EXPECT_EQ(burger.TotalUpgradeableLevelForThreshold(), 9);
  EXPECT_EQ(Cents(burger.TotalUpgradeablePrice()), 42.87);
  EXPECT_FALSE(burger.IsMaxUpgradeAvailable());
  SetBalance("SC", 90.04);
  EXPECT_TRUE(burger.IsMaxUpgradeAvailable());
  EXPECT_EQ(Cents(burger.FinalOrderPriceOfMaxUpgradeableLevel()), 32.58);

  burger.GourmetBoostChanged(true);
  EXPECT_EQ(Cents(burger.GetCurrentUpgradePrice()), 21.44);
  // The key names level 8, the burger's present level. The price of 1 replaces the halved 21.44
  // and is not halved itself.
  Get<IPriceOverrideManager>().AddOverridenPrice({{SpendType::Upgrade, SpendableType::Recipe, "burger", 8}, {"SC", 1}});
  EXPECT_EQ(Cents(burger.GetCurrentUpgradePrice()), 1) << "a tutorial's price is the whole price";
}

TEST_F(Accessors, ARecipeTellsOnlyOfWhatOneSees) {
  Start();
  std::vector<std::string> told;
  // The text is captured by value because the returned listener is used after this call has ended;
  // the shared list is captured by reference so that both recipes write into it.
  auto tell = [&told](std::string what) { return [&told, what](const std::string&) { told.push_back(what); }; };
  RecipeAccessor &burger = Recipe("burger"), &salad = Recipe("salad");
  Subscriptions listening;
  listening += burger.RegisterToDataChange(tell("burger"));
  listening += salad.RegisterToDataChange(tell("salad"), InstantCall::Yes);
  listening += salad.RegisterToUnlockHappened(tell("unlocked"));
  // Registering calls a listener at once if InstantCall::Yes is given, so the burger's listener is
  // still silent, and so is the unlock listener of the locked salad.
  EXPECT_THAT(told, ElementsAre("salad"));
  // Empties the list, makes one change and returns a copy of what was heard, so each expectation
  // sees the effect of its own change.
  auto heardAfter = [&](auto change) {
    told.clear();
    change();
    return told;
  };

  auto& currencies = Get<ICurrencyController>();
  // The burger is told when the number of levels the money can buy changes, not whenever the
  // balance does. Its next two levels cost 22 and 24.20, so 21 changes nothing, 22 buys one level
  // and 47 buys two.
  EXPECT_THAT(heardAfter([&] { currencies.ChangeCurrency({"SC", 21}); }), IsEmpty());
  EXPECT_THAT(heardAfter([&] { currencies.ChangeCurrency({"SC", 1}); }), ElementsAre("burger")) << "22 buy a level";
  EXPECT_THAT(heardAfter([&] { currencies.ChangeCurrency({"SC", 25}); }), ElementsAre("burger")) << "two levels";
  EXPECT_THAT(heardAfter([&] { currencies.ChangeCurrency({"XP", 5}); }), IsEmpty());
  // The burger has merely moved to another place on the menu, which is no news; being taken off in
  // the next step is.
  EXPECT_THAT(heardAfter([&] { Put({"soup", "burger"}); }), IsEmpty());
  EXPECT_THAT(heardAfter([&] { Put({"soup"}); }), ElementsAre("burger"));
  EXPECT_THAT(heardAfter([&] { Unlock("fries"); }), IsEmpty());
  EXPECT_THAT(heardAfter([&] { Unlock("soup"); }), ElementsAre("salad")) << "its last prerequisite";
  EXPECT_THAT(heardAfter([&] { Unlock("salad"); }), ElementsAre("salad", "salad", "unlocked")) << "on the menu, too";
  // A repeated unlock event still reports a data change, but the unlock listener is not called a
  // second time.
  EXPECT_THAT(heardAfter([&] { Unlock("salad"); }), ElementsAre("salad"));
  // Dough is not an ingredient of these recipes, so its unlock concerns neither of them.
  EXPECT_THAT(heardAfter([&] { container.signals().fireAbstract(ProductUnlockedEvent{"dough"}); }), IsEmpty());
}

TEST_F(Accessors, AListenerThatThrowsStopsNobody) {
  Start();
  int told = 0;
  Subscriptions listening;
  listening += Recipe("burger").RegisterToDataChange([](const std::string&) { throw std::runtime_error("spilt"); });
  listening += Recipe("burger").RegisterToDataChange([&](const std::string&) { ++told; });
  // The listener that throws was registered first, so the count of 1 shows that the one after it
  // is still reached; the exception ends up in the log instead of at the caller.
  EXPECT_NO_THROW(Recipe("burger").GourmetBoostChanged(true));
  EXPECT_EQ(told, 1);
  EXPECT_THAT(logged, Contains(HasSubstr("spilt")));
}

TEST_F(Accessors, TheMenuPaysForItsVariety) {
  Start();
  auto& synergy = Get<PassiveBoostAccessor>();
  Unlock("soup");
  Put({"burger", "soup"});
  EXPECT_EQ(synergy.SynergyBoostMultiplier(), 1) << "with two recipes there is no choice yet";
  Unlock("salad");
  std::vector<float> multipliers;
  // Kinds are counted, not recipes: burger and fries are one kind and earn nothing, while the
  // later menus have two, three and four kinds for 1.1, 1.25 and 1.5. The multiplier is given even
  // though the fixture leaves synergy disabled; that flag matters when a price is worked out.
  for (std::vector<std::string> menu : {std::vector<std::string>{"burger", "fries"},
                                        {"burger", "soup", "fries"},
                                        {"burger", "soup", "salad", "fries"},
                                        {"burger", "soup", "salad", "pie"}}) {
    Put(menu);
    multipliers.push_back(synergy.SynergyBoostMultiplier());
  }
  EXPECT_THAT(multipliers, ElementsAre(1, 1.1f, 1.25f, 1.5f));

  auto& menu = Get<MenuDeckAccessor>();
  EXPECT_TRUE(menu.CheckIfEnoughRecipeForGourmet());
  // Level 50 is the highest, so pie is the one recipe on the menu that can still be upgraded, and
  // that is not enough for the gourmet boost.
  for (std::string id : {"burger", "soup", "salad"}) Level(id) = 50;
  EXPECT_FALSE(menu.CheckIfEnoughRecipeForGourmet());
  int changes = 0;
  auto listening = menu.RegisterToDeckChange([&] { ++changes; });
  // The first name comes in and the second goes out. The newcomer takes the same place at the
  // front, and listeners are called twice for this one request.
  menu.RequestDeckChange("fries", "burger");
  EXPECT_EQ(changes, 2);
  EXPECT_THAT(menu.RecipesAtDeck(), ElementsAre("fries", "soup", "salad", "pie"));
}

TEST_F(Accessors, RecipesAreFoundByWhatTheyAre) {
  for (std::string id : {"soup", "salad"}) state.persistentRecipeData.Find(id)->isUnlocked = true;
  // Economy and saved state are made to differ both ways: fries keeps no saved entry and "old pie"
  // has no recipe. The accessor knows the recipes that are in both.
  state.persistentRecipeData.Remove(state.persistentRecipeData[4]);  // fries
  state.persistentRecipeData.Add({"old pie", true});
  Start();
  auto& recipes = Get<RecipeContextAccessor>();
  EXPECT_THAT(recipes.GetAllRecipeIdentifiers(), ElementsAre("burger", "soup", "salad", "pie"));
  EXPECT_EQ(&recipes.Get(1), &Recipe("soup"));
  // Last and first follow the order of the recipes: salad is the last of the three unlocked ones,
  // pie the first that is locked.
  EXPECT_EQ(recipes.GetLastUnlockedRecipe().Identifier(), "salad");
  EXPECT_EQ(recipes.GetFirstLockedRecipe()->Identifier(), "pie");
  EXPECT_EQ(recipes.GetRecipeAccessorWithMaximumOrderPrice().Identifier(), "burger") << "the first of equal ones";
  EXPECT_THROW(recipes.Get("fries"), std::out_of_range);
  EXPECT_THROW(recipes.Get(""), std::out_of_range);
  EXPECT_THAT(logged, Contains(HasSubstr("Invalid recipe identifier fries")));
  EXPECT_THAT(logged, Contains(HasSubstr("Invalid recipe identifier EMPTY")));
  EXPECT_THROW(Get<ProductContextAccessor>().Get(""), std::out_of_range);
  EXPECT_THAT(logged, Contains(HasSubstr("Invalid product identifier :EMPTY")));
}

TEST_F(Accessors, AProductCostsAndHoldsWhatItsLevelSays) {
  Start();
  ProductAccessor& bun = Product("bun");
  std::vector<double> prices;
  std::vector<int> room;
  std::vector<float> production;
  // The price is 1000 * 2^level and drops to 0 at the highest level, 3. Room and production treat
  // level 0 like level 1, and the 0 configured for level 2 is raised to a production of 1.
  for (int level : {0, 1, 2, 3}) {
    state.persistentProductData[0].currentLevelState = level;
    prices.push_back(Cents(bun.GetCurrentUpgradePrice()));
    room.push_back(bun.GetNextMaxStock());
    production.push_back(bun.GetCurrentProduction());
  }
  EXPECT_THAT(prices, ElementsAre(1000, 2000, 4000, 0));
  EXPECT_THAT(room, ElementsAre(12, 12, 14, 14));
  EXPECT_THAT(production, ElementsAre(20, 20, 1, 24));
  EXPECT_EQ(bun.GetNextProduction(), 24);
  SetBalance("SC", 1e6);
  // The price of 0 alone would pass any check of the balance, so the highest level has to be ruled
  // out separately.
  EXPECT_FALSE(bun.UpgradeCanBeAfforded()) << "it is at its highest level";

  bun.ProductSaleBoostChanged(true);
  state.persistentProductData[0].currentLevelState = 1;
  // The sale halves the 2000 of level 1, and the upgrade below charges this reduced price.
  EXPECT_EQ(Cents(bun.GetCurrentUpgradePrice()), 1000);
  bun.AttemptUpgrade();
  EXPECT_EQ(Balance("SC"), 1e6 - 1000) << "that is what it costs";
  EXPECT_EQ(bun.CurrentLevelState(), 2);
  EXPECT_EQ(bun.GetRecipesOfProduct().size(), 5u);
}

TEST_F(Accessors, BoostedStockIsUsedFirstAndNothingIsTakenInVain) {
  Start();
  ProductAccessor& bun = Product("bun");
  std::vector<std::string> told;
  Subscriptions listening;
  listening +=
      bun.RegisterToStockBoosted([&](auto&, bool isBoosted) { told.push_back(isBoosted ? "boosted" : "gone"); });
  listening += bun.RegisterToBoostedStockChange([&](auto&) { told.push_back("less"); });
  Get<IStockBoostStockController>().BoostStarted("bun", 8);
  // The 5 come out of the 8 boosted ones, which leaves 3 of those and all 10 owned ones.
  bun.SpendIngredient(5);
  EXPECT_EQ(bun.GetBoostedProductAmount(), 3);
  EXPECT_EQ(bun.OwnedAmount(), 10);
  // 3 boosted and 10 owned make 13, so 14 is refused as a whole and neither amount changes.
  bun.SpendIngredient(14);
  EXPECT_EQ(bun.GetBoostedProductAmount(), 3) << "there was not enough";
  EXPECT_THAT(logged, Contains(HasSubstr("Not enough ingredient, check before spend!")));
  // The last 3 boosted ones go first and 2 owned ones follow, 10 - 2 = 8. When the boosted stock
  // runs out, "gone" is told instead of another "less".
  bun.SpendIngredient(5);
  EXPECT_EQ(bun.GetBoostedProductAmount(), 0);
  EXPECT_EQ(bun.OwnedAmount(), 8);
  EXPECT_THAT(told, ElementsAre("boosted", "less", "gone"));
}

TEST_F(Accessors, AProductTellsOfItsUnlockOnce) {
  Start();
  std::vector<std::string> told;
  auto unlocked = [&] { told.push_back("unlocked"); };
  Subscriptions listening;
  listening += Product("bun").RegisterToUnlock(unlocked);
  EXPECT_THAT(told, ElementsAre("unlocked")) << "it already was";
  listening += Product("leek").RegisterToUnlock(unlocked);
  // Unlike a recipe, a product calls this kind of listener as soon as it registers, so "leek" is
  // told once here already.
  listening += Product("leek").RegisterToDataChange([&](auto& id) { told.push_back(id); });
  // Leek depends on dough, so dough's unlock is a data change for it. Its own first event brings a
  // data change and "unlocked"; the repeated one brings the data change alone.
  for (std::string id : {"dough", "leek", "leek"}) {
    state.persistentProductData.Find(id)->isUnlocked = true;
    container.signals().fireAbstract(ProductUnlockedEvent{id});
  }
  EXPECT_THAT(told, ElementsAre("unlocked", "leek", "leek", "leek", "unlocked", "leek"));
}

TEST_F(Accessors, ProductsWhoseUpgradesCostMostComeFirst) {
  double prices[] = {10, 30, 20};
  for (std::size_t i = 0; i < 3; ++i) {
    // A growth factor of 1 keeps each price the same at every level, so the order depends on the
    // list above alone.
    economy.products[i].upgradeFunction = {std::to_string(prices[i]), 1, "SC"};
    state.persistentProductData[i].isUnlocked = true;
  }
  Start();
  auto names = [this](int amount) {
    std::vector<std::string> found;
    for (auto* product : Get<ProductContextAccessor>().GetMostExpensiveProducts(amount))
      found.push_back(product->Identifier());
    return found;
  };
  // Dough at 30 and leek at 20 are the two dearest; they come back with the cheaper of them first.
  EXPECT_THAT(names(2), ElementsAre("leek", "dough"));
  // At its highest level dough has no upgrade left, so it drops out of the search and of the count
  // of upgradeable products.
  state.persistentProductData[1].currentLevelState = 3;
  EXPECT_THAT(names(1), ElementsAre("leek"));
  EXPECT_THAT(names(0), IsEmpty());
  EXPECT_EQ(Get<ProductContextAccessor>().GetUpgradeableProducts(), 2);
}

TEST_F(Accessors, LinesOpenAtTheirLevel) {
  Start();
  auto& lines = Get<ProductLineContextAccessor>();
  ProductLineAccessor &bakery = lines.Get("bakery"), &garden = lines.Get("garden");
  EXPECT_EQ(bakery.GetFirstLockedProduct(), &Product("dough"));
  // The state is changed without an event here; the line reads it on each question, so the answer
  // follows at once.
  state.persistentProductData.Find("dough")->isUnlocked = true;
  EXPECT_EQ(bakery.GetFirstLockedProduct(), nullptr);
  EXPECT_EQ(lines.Get(-1), nullptr);

  EXPECT_FALSE(garden.PrerequisitesFulfilled() || garden.UnlockCanBeAfforded());
  // 120 experience is where level 3 begins, the level at which the garden opens; the 500 then
  // covers its price.
  Get<ICurrencyController>().ChangeCurrency({"XP", 120});
  Get<ICurrencyController>().ChangeCurrency({"SC", 500});
  EXPECT_TRUE(garden.PrerequisitesFulfilled() && garden.UnlockCanBeAfforded());
}

TEST_F(Accessors, TablesAndStaffWaitForTheirLevel) {
  economy.tables = {3, {{"SC", 0}, {"SC", 10}, {"SC", 20}}, {1, 1, 3}, {{}, {}, {}}, 5};
  state.persistentTablesData.isUnlocked = {true, false, false};
  economy.cooks = {2, 3, {{"SC", 1}, {"SC", 5}}, {{}, {}}, {1, 3}};
  state.persistentCooksData.ownedAmount = 1;
  SetBalance("SC", 100);
  Start();
  auto& tables = Get<TablesContextAccessor>();
  auto& workers = Get<WorkersContextAccessor>();
  // One character for each of the three tables and a last one for the cook, with "-" for what
  // cannot be bought. The first table is owned already, and the third table and the second cook
  // wait for level 3.
  auto forSale = [&] {
    std::string found;
    for (int table : {0, 1, 2}) found += tables.CanTableBePurchased(table) ? "t" : "-";
    return found + (workers.CanCookBePurchased(1) ? "c" : "-");
  };
  EXPECT_EQ(forSale(), "-t--");
  Get<ICurrencyController>().ChangeCurrency({"XP", 120});
  EXPECT_EQ(forSale(), "-ttc");

  int changes = 0;
  Subscriptions listening;
  listening += tables.RegisterToDataChange([&] { ++changes; }, InstantCall::Yes);
  listening += workers.RegisterToDataChange([&] { ++changes; });
  EXPECT_EQ(workers.GetCurrentCookPurchasePrice(), CurrencyValue("SC", 5));
  tables.AttemptToPurchaseTable(1, 0);
  workers.AttemptCookPurchase(0);
  // One call came from the instant registration, one from the table and one from the cook.
  EXPECT_EQ(changes, 3);
  EXPECT_EQ(tables.GetUnlockedTableCount(), 2);
  EXPECT_FALSE(tables.IsTableUnlocked(-1) || tables.IsTableUnlocked(3) || tables.IsTableIdValid(3));
  EXPECT_TRUE(workers.AllCooksPurchased());
  EXPECT_EQ(workers.GetCurrentCookPurchasePrice(), CurrencyValue("SC", 1)) << "there is no next one";
}

TEST_F(Accessors, LevelsAndStarsTellHowFarTheyAre) {
  economy.starLevelThresholds = {0, 10, 30, 60};
  economy.rewards.starRewards = {{1, {CurrencyValue("HC", 5)}}, {}, {}};
  looks.starRewardVisualData.emplace_back().identifier = "2";
  looks.starRewardVisualData[0].imageAddress = "Gem";
  Start();
  auto& level = Get<LevelAccessor>();
  std::vector<std::pair<int, int>> steps;
  // Levels begin at 40, 120 and 300 experience: 100 is 60 of the 80 between the first two, and 299
  // is 179 of 180. From 300 on the highest level is reached and the progress stays full, even at
  // 900.
  for (int experience : {0, 100, 299, 300, 900}) {
    SetBalance("XP", experience);
    steps.emplace_back(level.ExperienceInLevel(), level.ExperienceOfLevel());
  }
  using Step = std::pair<int, int>;
  EXPECT_THAT(steps, ElementsAre(Step(0, 40), Step(60, 80), Step(179, 180), Step(300, 300), Step(300, 300)));
  EXPECT_TRUE(level.MaxLevelReached());

  auto& stars = Get<StarAccessor>();
  Get<ICurrencyController>().ChangeCurrency({"STAR", 15});
  // 15 lies between the thresholds 10 and 30, so one star is earned. The leading 0 is no star of
  // its own, which leaves three stars for four entries.
  EXPECT_EQ(stars.EarnedStarCount(), 1);
  EXPECT_EQ(stars.MaxStarCount(), 3);
  EXPECT_EQ(stars.MaximalProgress(), 0.25);
  // Stars are counted from 0 and skip that leading entry, so star 2 needs the fourth value, 60,
  // and star 3 does not exist.
  EXPECT_EQ(stars.GetThresholdOfStar(2), 60);
  EXPECT_THROW(stars.GetThresholdOfStar(3), AccessorException);
  EXPECT_EQ(stars.GetReward(0), CurrencyValue("HC", 5));
  EXPECT_EQ(stars.GetStarRewardSpriteAddresses(2), "Gem");
}

TEST_F(Accessors, RewardsWaitUntilTheyAreConsumed) {
  economy.rewards.tutorialRewards = {{"welcome", {7, {CurrencyValue("HC", 5)}}}};
  Start();
  auto& rewards = Get<RewardAccessor>();
  ASSERT_TRUE(rewards.RewardExistsForTutorial("welcome"));
  Reward welcome = rewards.GetRewardForTutorial("welcome");
  rewards.RecogniseReward(welcome);
  EXPECT_TRUE(rewards.RewardIsRecognized(7));
  EXPECT_EQ(rewards.GetPendingReward(7).currencyReward.size(), 1u);
  // An id that is not pending gives an empty reward rather than an error.
  EXPECT_TRUE(rewards.GetPendingReward(8).currencyReward.empty());
  rewards.ConsumeReward(7);
  EXPECT_EQ(rewards.RewardCount(), 0);
}

TEST_F(Accessors, LooksAreKnownByTheItemsOfTheEconomy) {
  looks.productVisualData.resize(2);
  looks.productVisualData[0].identifier = looks.productVisualData[1].identifier = "bun";
  looks.productVisualData[0].iconAddress = "Bread";
  looks.staticUIData.emplace_back().identifier = "Menu";
  looks.dynamicUIData.emplace_back().identifier = "Shop";
  auto& coins = looks.currencyVisualData.emplace_back();
  coins.identifier = "SC";
  coins.iconAddress = "Coin";
  Start();
  EXPECT_EQ(Get<EconomyContextAccessor>().Get("SC").GetIconForAmountThreshold(1e9), "Coin");
  auto& visuals = Get<IVisualAccessor>();
  EXPECT_EQ(Product("bun").IconAddress(), "Bread") << "the first one counts";
  EXPECT_TRUE(visuals.GetUIVisualData("Menu") && visuals.GetUIVisualData("Shop"));
  // Clears earlier messages, because the checks below compare the whole log.
  logged.clear();
  EXPECT_EQ(visuals.GetRecipeVisualData("bun"), nullptr);
  EXPECT_THAT(logged, IsEmpty()) << "there is something of that name";
  // Names are case-sensitive: "bun" is a known item that merely has no recipe look, while "Bun"
  // matches no item at all and is logged.
  EXPECT_EQ(visuals.GetRecipeVisualData("Bun"), nullptr);
  EXPECT_EQ(visuals.GetCurrencyVisualData(""), nullptr);
  EXPECT_THAT(logged, ElementsAre(HasSubstr("Requested recipe visual data for invalid economic part: Bun"),
                                  HasSubstr("Requested currency visual data for invalid economic part: EMPTY")));
}

TEST(RecipeThemes, HaveNamesOfTheirOwn) {
  RecipeTheme soup{"Soup", {}}, salad{"Salad", {}};
  // Addresses are compared to show that the accessor hands back the caller's own theme, not a copy
  // of it.
  EXPECT_EQ(&RecipeThemeAccessor({&soup, &salad}).GetTheme("Salad"), &salad);
  EXPECT_THROW(RecipeThemeAccessor({&soup}).GetTheme("Salad"), AccessorException);
  // Two themes of one name are refused on construction, before anything is looked up.
  EXPECT_THROW(RecipeThemeAccessor({&soup, &soup}), AccessorException);
}

TEST(EventHandles, TellTheNewsBeforeTheValue) {
  EventHandle<bool> handle;
  std::vector<std::string> told;
  Subscriptions listening;
  // This listener registers first but is called second: those that take no value go before those
  // that do.
  listening += handle.Register([&](bool value) { told.push_back(value ? "true" : "false"); });
  listening += handle.Register([&] { told.push_back("news"); });
  handle.Call(true);
  EXPECT_THAT(told, ElementsAre("news", "true"));
}

TEST_F(Accessors, WhoJoinsWhileATutorialSetsAPriceHearsOfItsEnd) {
  Start();
  auto& overrides = Get<IPriceOverrideManager>();
  PriceOverrideKey burger{SpendType::Upgrade, SpendableType::Recipe, "burger", 1};
  PriceOverrideKey bun{SpendType::Upgrade, SpendableType::Product, "bun", 1};
  bool burgerIsOffered = false, bunIsOffered = false;
  Subscriptions listening;
  // These first listeners are there before the prices are overridden, so the ones added further
  // down join accessors that are already being listened to.
  listening += Recipe("burger").RegisterToDataChange([](auto&) {});
  listening += Product("bun").RegisterToDataChange([](auto&) {});
  for (auto& key : {burger, bun}) overrides.AddOverridenPrice({key, {"SC", 0}});
  listening += Recipe("burger").RegisterToDataChange(
      [&](auto& id) { burgerIsOffered = Recipe(id).UpgradeCanBeAfforded(); }, InstantCall::Yes);
  // No InstantCall is needed here, since a product calls a new listener at once; that is how
  // bunIsOffered is already true at the next check.
  listening +=
      Product("bun").RegisterToDataChange([&](auto& id) { bunIsOffered = Product(id).UpgradeCanBeAfforded(); });
  EXPECT_TRUE(burgerIsOffered && bunIsOffered);
  // Removing an override has to reach the late listeners too, or the flags would keep the answer
  // for a price of 0.
  for (auto& key : {burger, bun}) overrides.RemoveOverridenPrice(key);
  EXPECT_FALSE(burgerIsOffered || bunIsOffered);
}

TEST_F(Accessors, NoRecipeGetsPastItsHighestLevel) {
  SetBalance("SC", 1e12);
  SetBalance("HC", 10);
  Start();
  // The steps would lead from 49 to 51, start beyond the top, overflow an int when added, or go
  // backwards. Each request is refused whole, not cut down to what fits: 49 stays 49 although one
  // level was free. The large balance rules out money as the reason.
  for (auto [level, amount] : {std::pair(49, 2), {51, 1}, {49, INT_MAX}, {5, -5}}) {
    Level("burger") = level;
    Recipe("burger").AttemptUpgrade(amount);
    Recipe("burger").AttemptUpgradeWithHC(amount, {"SC", 0}, {"HC", 1});
    EXPECT_EQ(Level("burger"), level) << amount;
  }
  EXPECT_EQ(Balance("HC"), 10);
}

TEST_F(Accessors, AVIPTableThatWaitsForItsTapIsNotBoughtAgain) {
  economy.vipBoost.vipBoostUnlockCost = {"SC", 10};
  // Marks the VIP table as paid for but not yet opened. Both ways of buying must then leave the
  // balance alone, though 100 would cover either price.
  state.readyToUnlockHashedIdentifiers.Add("static@6");
  SetBalance("SC", 100);
  Start();
  Get<VIPBoostAccessor>().AttemptUnlock(0);
  Get<VIPBoostAccessor>().AttemptUnlockWithHC(0, {"SC", 5}, {"HC", 0});
  EXPECT_EQ(Balance("SC"), 100);
}

TEST_F(Accessors, ARecipeThatWasUnlockedWhileAwayTakesTheFreePlaceOnTheMenu) {
  for (auto* id : {"soup", "salad"}) state.persistentRecipeData.Find(id)->isUnlocked = true;
  state.recipesAtDeck = {"burger", "salad"};
  Start();
  // Soup goes to the end of the menu, not to its place in the order of recipes, so what the player
  // had arranged stays put.
  EXPECT_THAT(state.recipesAtDeck, ElementsAre("burger", "salad", "soup"));
}

}  // namespace
