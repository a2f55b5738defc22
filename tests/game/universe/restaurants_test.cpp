/*
 * Enters each later world as a new player would, and checks that its restaurant works from the
 * first guest to the last dish. The fixture switches to the world named by the parameter, waits
 * and taps to open it, so a test begins with an open restaurant. The tests then read the world's
 * data directly, or the signals that the game has sent.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/data/persistent_universe_state_data.hpp"
#include "support/bought_restaurant.hpp"
#include "support/temporary_folder.hpp"
#include "support/worlds.hpp"

using namespace ladle;

namespace {

/// The game's own worlds after the first, each entered for the first time.
struct LaterRestaurant : testing::TestWithParam<std::string> {
  LaterRestaurant() {
    game.Do("console switch-world " + GetParam());
    game.Do("run 5");
    game.Tap("Body/Open");
  }
  universe::WorldManager& World() { return game.driver().world(); }

  // Built before the constructor's body runs, so the commands there find a running game.
  RunningGame game{{.tutorials = Tutorials::Off}};
};

TEST_P(LaterRestaurant, ServesItsFirstGuestsOnItsOwnFloor) {
  ASSERT_EQ(World().WorldIdentifier(), GetParam());
  game.Do("run 45");
  EXPECT_GT(World().Data().StateData->persistentCurrencyData.Find("SC")->currencyValue.Amount(), 200);

  const PersistentUniverseStateData& shared = *World().Data().UniverseStateData;
  int owned = 0;
  for (auto& skin : World().Data().EconomicData->decorationEconomicData) {
    const bool isOwned = std::ranges::count(shared.persistentDecorationUnlockData, skin.skinID) > 0;
    EXPECT_TRUE(isOwned || skin.unlockPrice.Amount() > 0) << skin.skinID << " is free";
    // Skins that cost nothing are left out of the count, even if he owns them.
    owned += isOwned && skin.unlockPrice.Amount() > 0;
  }
  EXPECT_EQ(owned, 2) << "the dining floor and the entrance";
}

TEST_P(LaterRestaurant, ServesEveryDishWhenAllIsBoughtAndKeepsToItsBudgetOfTriangles) {
  game.Do("console add-currency DT 100");
  game.Do("console buy-skin all 1");
  game.Do("console wear-skin all 1");
  std::vector<std::string> waiting;
  for (auto& recipe : World().Data().EconomicData->recipes) waiting.push_back(recipe.identifier);
  // A menu holds four dishes. One that nobody ordered stays in front and gets another chance,
  // within five menus in all.
  for (int menu = 0; menu < 5 && !waiting.empty(); ++menu) {
    BuyEverything(World()).recipesAtDeck.assign(waiting.begin(),
                                                waiting.begin() + std::min<int>(4, int(waiting.size())));
    // The purchases are written straight into the state, and the restart lets the restaurant be
    // built from them.
    RestartInSameWorld(game);
    game.Do("signals");
    game.Do("run 60");
    const JsonNode served = game.Do("signals CustomerServedEvent");
    for (auto& signal : served["signals"].items())
      std::erase(waiting, signal["fields"]["servedRecipeIdentifier"].text());
    if (menu == 0) EXPECT_LT(FewestTriangles(game), 72'000);
  }
  EXPECT_THAT(waiting, testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Worlds, LaterRestaurant, testing::ValuesIn(OwnWorlds().later));

}  // namespace
