#include <gmock/gmock.h>

#include "game/world_core/interfaces/controllers/unlock_controller.hpp"
#include "game/world_core/interfaces/controllers/unlock_ready_controller.hpp"
#include "game/world_core/interfaces/controllers/unlock_timer_controller.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "kernel/json.hpp"
#include "support/test_world.hpp"

using namespace ladle;
using namespace ladle::world;
using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// The second of everything takes an hour, and so do the line and the soup.
struct Timers : testing::Test, TestWorld {
  Timers() {
    auto problems = fromJson(economy, R"({
      "productLines": [{"identifier": "bakery", "producedProducts": ["bun", "toast"], "unlockTime": {"hours": 1}}],
      "products": [{"identifier": "bun", "stockByThreshold": [9], "productionPerThreshold": [1]},
                   {"identifier": "toast", "stockByThreshold": [9], "productionPerThreshold": [1], "unlockTime": {"hours": 1}}],
      "recipes": [
        {"identifier": "soup", "unlockTime": {"hours": 1}, "ingredientProducts": [{"productIdentifier": "bun"}]},
        {"identifier": "stew", "unlockTime": {"hours": 1}, "prerequisiteRecipes": ["soup"]},
        {"identifier": "signature", "prerequisiteRecipes": ["soup"]}
      ],
      "tables": {"tableCount": 2, "unlockTimes": [{}, {"hours": 1}]},
      "cooks": {"maximumCookCount": 2, "unlockTimes": [{}, {"hours": 1}]}
    })");
    EXPECT_TRUE(problems.empty());
    state.persistentProductLineData.Add({"bakery"});
    for (auto* product : {"bun", "toast"}) state.persistentProductData.Add({product});
    for (auto* recipe : {"soup", "stew", "signature"}) state.persistentRecipeData.Add({recipe});
    state.persistentTablesData.isUnlocked = {false, false};
  }
  /// As if it had been bought.
  void Wait(const std::string& key, Utc::duration time = 1h) {
    Get<IPersistentTimelineEventManager>().RegisterPersistentEvent(key, time, key.substr(0, key.find('@')), "Kind");
  }
  void Pass(Utc::duration time) {
    auto& clock = static_cast<VirtualClock&>(loop.clock());
    clock.sleep(time);
    loop.frame();
  }
  bool Owns(const std::string& product) { return state.persistentProductData.Find(product)->isUnlocked; }
};

}  // namespace

TEST_F(Timers, AProductUnlocksByItselfAndALineWaitsForTheTap) {
  Start();
  auto& unlocks = Get<IUnlockController>();
  EXPECT_ANY_THROW(unlocks.UnlockProductLine("bakery"));
  Wait("bakery@0");
  loop.frame();
  EXPECT_EQ(saver.saves, 1);
  EXPECT_TRUE(Get<IUnlockTimerController>().HasIdentifier("bakery@0"));
  signals.clear();
  Pass(1h);
  EXPECT_THAT(signals, ElementsAre("ReadyToUnlockChangedEvent"));
  EXPECT_TRUE(state.persistentUnlockTimeData.empty());

  signals.clear();
  unlocks.UnlockProductLine("bakery");
  EXPECT_THAT(signals, ElementsAre("ReadyToUnlockChangedEvent", "ProductLineUnlockedEvent",
                                   "UnlockRealizeAnalyticEvent", "ProductUnlockedEvent"));
  EXPECT_TRUE(Owns("bun"));

  Wait("toast@1", 30min);
  EXPECT_FALSE(Owns("toast"));
  Pass(30min);
  EXPECT_TRUE(Owns("toast"));
}

TEST_F(Timers, APaidProductThatCannotBeUnlockedYetKeepsItsTimer) {
  Start();
  Wait("toast@1");  // its line is still locked
  Pass(1h);
  EXPECT_FALSE(Owns("toast"));
  EXPECT_EQ(state.persistentUnlockTimeData.size(), 1u);
}

TEST_F(Timers, WhatEndedWhileTheGameWasClosedIsDoneWhenItBegins) {
  Utc longAgo = loop.clock().utc() - 2h, justNow = loop.clock().utc() - 1h;
  state.persistentProductLineData.Find("bakery")->isUnlocked = true;
  for (auto* key : {"toast@1", "1@3", "static@5", "0@9"})
    state.persistentUnlockTimeData.push_back({key, "", "", justNow, longAgo});
  universeState.persistentUnlockTimeData = {
      {"REVENUE", "REVENUE", "Revenue", justNow, longAgo},
      {"USWorld_QuorManager", "USWorld_QuorManager", "OfflineManager", justNow, longAgo},
      {"JPWorld_QuorManager", "JPWorld_QuorManager", "OfflineManager", justNow, longAgo}};
  Start();
  EXPECT_TRUE(Owns("toast"));
  EXPECT_TRUE(Get<IUnlockReadyController>().HasIdentifier("1@3"));
  ASSERT_EQ(state.persistentUnlockTimeData.size(), 1u);
  EXPECT_EQ(state.persistentUnlockTimeData[0].identifier, "0@9") << "nobody knows what that is";
  ASSERT_EQ(universeState.persistentUnlockTimeData.size(), 1u);
  EXPECT_EQ(universeState.persistentUnlockTimeData[0].identifier, "JPWorld_QuorManager") << "he has not been paid for";

  signals.clear();
  auto& unlocks = Get<IUnlockController>();
  unlocks.UnlockTable(1);
  EXPECT_ANY_THROW(unlocks.UnlockTable(1));
  unlocks.UnlockTable(0);
  unlocks.UnlockCook();
  EXPECT_THAT(signals, ElementsAre("ReadyToUnlockChangedEvent", "UnlockRealizeAnalyticEvent", "TableUnlockedEvent",
                                   "UnlockRealizeAnalyticEvent", "TableUnlockedEvent", "ReadyToUnlockChangedEvent",
                                   "CookUnlockedEvent", "UnlockRealizeAnalyticEvent"));
  EXPECT_EQ(state.persistentCooksData.ownedAmount, 1);
}

TEST_F(Timers, RecipesNeedTheirIngredientsExceptTheSignature) {
  Start();
  auto& unlocks = Get<IUnlockController>();
  EXPECT_ANY_THROW(unlocks.UnlockRecipe("soup"));
  EXPECT_THAT(logged, Contains(HasSubstr("Attempted to unlock recipe that cannot be unlocked.")));
  unlocks.UnlockRecipe("signature");
  EXPECT_TRUE(state.persistentRecipeData.Find("signature")->isUnlocked);
}

TEST_F(Timers, ADishThatWasPaidForComesAlsoIfAnotherIsToComeBeforeItNow) {
  Start();
  EXPECT_ANY_THROW(Get<IUnlockController>().UnlockRecipe("stew"));
  Wait("stew@2");
  Pass(1h);
  EXPECT_TRUE(state.persistentRecipeData.Find("stew")->isUnlocked);
}

TEST_F(Timers, DecorationsBelongToAllWorlds) {
  Start();
  signals.clear();
  auto& unlocks = Get<IUnlockController>();
  for (int i = 0; i < 2; ++i) {
    unlocks.UnlockDecoration("chair-red");
    unlocks.UnlockDecorationSpot("chairs");
    unlocks.SetDecorationPref("chairs", i);
    unlocks.SetDecorationSheening("chairs", true);
  }
  EXPECT_THAT(signals, ElementsAre("InspectorDecorationUnlock"));
  EXPECT_THAT(universeState.persistentDecorationSpotUnlockData, ElementsAre("chairs"));
  ASSERT_EQ(universeState.persistentDecorationPrefsData.size(), 1u);
  EXPECT_EQ(universeState.persistentDecorationPrefsData[0].skinIndex, 1);
  unlocks.SetDecorationSheening("chairs", false);
  EXPECT_FALSE(unlocks.IsAnyDecorationSheening());
}
