/*
 * Checks that a save is brought in line with the content it is loaded with: unknown entries go,
 * missing ones are added, and what exceeds a limit is set aside. Each test fills the economy and
 * the state from JSON, starts a TestWorld and then makes a TestSystem, which runs the injected
 * fixers over that state. Making another one mends the same state again, which shows whether a
 * repeated pass leaves it alone.
 */
#include <gmock/gmock.h>

#include "kernel/json.hpp"
#include "support/test_world.hpp"

using namespace ladle;
using testing::ElementsAre;

namespace {

/// Mends a save as it happens when it is of an earlier version.
struct TestSystem {
  // All the work is done in the constructor, so the tests make the object and need not keep it.
  // Economy and state must be ready by then.
  INJECTED(TestSystem, (std::vector<universe::IWorldDataFixer*> fixers)) {
    for (auto* fixer : fixers) fixer->FixData();
  }
};

// Writes each record as its identifier with its level, or with a dash while it is locked. As the
// stored order is kept, one comparison covers content, order and level.
template <class Record>
std::string textOf(const Records<Record>& records) {
  std::string text;
  for (auto& record : records)
    text += record.identifier + (record.isUnlocked ? toText(record.currentLevelState) : "-") + " ";
  return text;
}

}  // namespace

TEST(SaveRepair, BringsAnOldSaveInLineWithTheContent) {
  TestWorld world;
  world.economy.currencies = {"SC", "XP", "STAR", "SHELL"};
  auto problems = fromJson(world.economy, R"({
    "products": [{"identifier": "first"}, {"identifier": "A"}, {"identifier": "C"}, {"identifier": "new"}],
    "productLines": [{"identifier": "oven"}, {"identifier": "field"}],
    "recipes": [{"identifier": "soup"}, {"identifier": "cake", "ingredientProducts": [{"productIdentifier": "new"}]},
                {"identifier": "pie"}],
    "tables": {"tableCount": 3}
  })");
  auto others = fromJson(world.state, R"({
    "persistentProductData": [{"identifier": "first"}, {"identifier": "A", "isUnlocked": true, "currentLevelState": 5},
                              {"identifier": "X", "isUnlocked": true, "currentLevelState": 7}, {"identifier": "C"}],
    "persistentProductLineData": [{"identifier": "mill", "isUnlocked": true}],
    "persistentRecipeData": [{"identifier": "stew", "isUnlocked": true}, {"identifier": "cake", "isUnlocked": true},
                             {"identifier": "soup", "isUnlocked": true}],
    "recipesAtDeck": ["soup", "stew", "gone", "soup"],
    "persistentTablesData": {"isUnlocked": [true]}
  })");
  ASSERT_TRUE(problems.empty() && others.empty());
  for (auto& product : world.economy.products) {
    // Stock and production have ten entries each, so the saved levels 5 and 7 lie within what the
    // content knows.
    product.thresholds = {1, 10};
    product.stockByThreshold = std::vector(10, 9);
    product.productionPerThreshold = std::vector(10, 1.f);
    world.economy.productLines[0].producedProducts.push_back(product.identifier);
  }
  auto initial = std::make_shared<PersistentStateData>();
  initial->persistentCurrencyData.Add({{"SHELL", 30}});
  initial->persistentProductLineData.Add({"oven", true});
  world.initial = initial;
  world.Start();

  for (int time = 0; time < 2; ++time) {  // mending what is sound changes nothing
    world.container.make<TestSystem>();
    // X is not in the content; it goes, and its level 7 turns up at the product first, which was
    // locked. The product new, an ingredient of the unlocked cake, comes in at level 1, while C
    // stays locked.
    EXPECT_EQ(textOf(world.state.persistentProductData), "first7 A5 C- new1 ");
    EXPECT_EQ(textOf(world.state.persistentRecipeData), "cake1 soup1 pie- ");
    // Stew, the unknown dish and the second soup leave the deck, and cake joins it because it is
    // unlocked.
    EXPECT_THAT(world.state.recipesAtDeck, ElementsAre("soup", "cake"));
    EXPECT_THAT(world.state.persistentTablesData.isUnlocked, ElementsAre(true, false, false));
    // Mill is gone, oven is unlocked as in the initial state, and field is added locked.
    EXPECT_TRUE(world.state.persistentProductLineData[0].isUnlocked);
    EXPECT_FALSE(world.state.persistentProductLineData[1].isUnlocked);
    // The save had no SHELL, so it gets the initial 30. A second pass must not add them again.
    EXPECT_EQ(world.Balance("SHELL"), 30);
  }
}

TEST(SaveRepair, ARestaurantHasTheDishesOfItsMenuAndAtLeastItsFirst) {
  // Soup is unlocked in both cases as the first recipe of the economy, although cake comes first
  // in the save. Cake is unlocked only when it is on the deck.
  for (auto& [deck, dishes] : {std::pair(R"([])", "cake- soup1 pie- "), {R"(["cake"])", "cake1 soup1 pie- "}}) {
    TestWorld world;
    auto problems = fromJson(world.economy, R"({"recipes": [{"identifier": "soup"}, {"identifier": "pie"},
                                                           {"identifier": "cake"}]})");
    auto others =
        fromJson(world.state,
                 std::string(R"({"persistentRecipeData": [{"identifier": "cake"}], "recipesAtDeck": )") + deck + "}");
    ASSERT_TRUE(problems.empty() && others.empty());
    world.Start();
    world.container.make<TestSystem>();
    EXPECT_EQ(textOf(world.state.persistentRecipeData), dishes);
  }
}

TEST(SaveRepair, WhatIsBoughtComesBackWithTheLimitThatTookIt) {
  TestWorld world;
  world.Start();
  PersistentStateData& state = world.state;
  auto problems = fromJson(world.economy, R"({
    "products": [{"identifier": "bun"}], "recipes": [{"identifier": "soup"}],
    "tables": {"tableCount": 3}, "cooks": {"maximumCookCount": 5}, "waiters": {"maximumWaiterCount": 5}
  })");
  auto others = fromJson(state, R"({
    "level": 4, "persistentProductData": [{"identifier": "bun", "isUnlocked": true, "currentLevelState": 80}],
    "persistentRecipeData": [{"identifier": "soup", "isUnlocked": true, "currentLevelState": 70}],
    "persistentTablesData": {"isUnlocked": [true, false, true]},
    "persistentCooksData": {"ownedAmount": 4}, "persistentWaitersData": {"ownedAmount": 5}
  })");
  ASSERT_TRUE(problems.empty() && others.empty());
  state.readyToUnlockHashedIdentifiers.Add("static@5");  // a fifth cook is paid for

  // Sets new limits, mends the same state once more and returns what is left of each purchase, so
  // that successive calls show limits falling and rising again.
  auto mend = [&](int levels, int people, int tables) {
    world.economy.products[0].levelStateCount = world.economy.recipes[0].levelStateCount = levels;
    world.economy.cooks.maximumCookCount = world.economy.waiters.maximumWaiterCount = people;
    world.economy.tables.tableCount = tables;
    // The level may not exceed the number of thresholds: 3 people leave 2 thresholds, and the
    // saved level 4 comes down to 2.
    world.economy.levelThresholds.resize(std::size_t(people) - 1);
    world.container.make<TestSystem>();
    return std::vector{state.persistentProductData[0].currentLevelState,
                       state.persistentRecipeData[0].currentLevelState,
                       state.persistentCooksData.ownedAmount,
                       state.persistentWaitersData.ownedAmount,
                       state.level,
                       int(std::ranges::count(state.persistentTablesData.isUnlocked, true))};
  };
  // The second pass finds everything already at its limit and must not forget what the first one
  // set aside, such as the 30 levels between 50 and 80.
  for (int time = 0; time < 2; ++time) EXPECT_THAT(mend(50, 3, 2), ElementsAre(50, 50, 3, 3, 2, 1));
  EXPECT_THAT(mend(75, 4, 3), ElementsAre(75, 70, 4, 4, 3, 2));
  // The levels return to the saved 80 and 70 and do not rise to the new limit of 90. The cooks
  // reach 5 though only 4 were owned, since the fifth was paid for.
  EXPECT_THAT(mend(90, 5, 3), ElementsAre(80, 70, 5, 5, 4, 2));
  // Everything has been given back, so no remainder may be left to be paid out again.
  EXPECT_EQ(state.boughtBeyondLimits.Count(), 0u);
}

TEST(SaveRepair, NothingWaitsThatCouldNeverBeTaken) {
  TestWorld world;
  auto problems = fromJson(world.economy, R"({
    "productLines": [{"identifier": "oven"}, {"identifier": "field"}],
    "recipes": [{"identifier": "soup"}],
    "tables": {"tableCount": 2}, "cooks": {"maximumCookCount": 2}, "waiters": {"maximumWaiterCount": 2}
  })");
  auto others = fromJson(world.state, R"({
    "persistentProductLineData": [{"identifier": "oven", "isUnlocked": true}, {"identifier": "mill"},
                                  {"identifier": "dairy"}],
    "persistentTablesData": {"isUnlocked": [true, false, false]},
    "persistentCooksData": {"ownedAmount": 2}, "persistentWaitersData": {"ownedAmount": 1}
  })");
  ASSERT_TRUE(problems.empty() && others.empty());
  world.Start();
  auto& ready = world.state.readyToUnlockHashedIdentifiers;
  auto& timers = world.state.persistentUnlockTimeData;
  for (auto* key : {"oven@0", "mill@0", "dairy@0", "0@3", "1@3", "2@3", "static@4", "static@5", "static@6"})
    ready.Add(key);
  for (auto* key : {"soup@2", "stew@2", "egg@1", "2@3", "SHOP_OFFER@20@Starter"})
    timers.emplace_back().identifier = key;

  world.container.make<TestSystem>();
  // Oven and table 0 are already unlocked, table 2 lies beyond the count of 2, and static@5 goes
  // because both cooks are owned. Mill and dairy are not in the content; instead field, which is
  // still locked, is ready, and only once, as the matcher would not accept a duplicate.
  EXPECT_THAT(std::vector<std::string>(ready.begin(), ready.end()),
              testing::UnorderedElementsAre("field@0", "1@3", "static@4", "static@6"));
  // Timers stay for the known recipe and for the shop offer, which names no content of the world;
  // those for stew, egg and the table beyond the count go.
  ASSERT_EQ(timers.size(), 2u);
  EXPECT_EQ(timers[0].identifier, "soup@2");
  EXPECT_EQ(timers[1].identifier, "SHOP_OFFER@20@Starter");
}
