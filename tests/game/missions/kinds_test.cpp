/*
 * Tries each kind of mission as the first one of a small world: what it counts, in which currency,
 * what it finds reached at the start, and what it makes up for after an absence. WorldWith writes
 * the mission into the settings before Start builds the world. Events or purchases then move it,
 * and the progress is read from slot 0. Several tests write the state to text and start a second
 * world from it, which shows that progress is saved and that the loaded mission goes on counting.
 */
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/missions/kinds/mission_offline_accessor.hpp"
#include "game/missions/mission_generator_parameters_accessor.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "mission_world.hpp"

using namespace ladle;
using namespace ladle::world;
using namespace std::chrono_literals;

namespace {

/// Its first mission is the one that is tried.
struct WorldWith : MissionWorld {
  // The mission is replaced here because Start, which the test calls later, reads the settings. A
  // save may bring its progress along.
  explicit WorldWith(const std::string& mission, const std::string& save = "") : MissionWorld(save) {
    Settings().overriddenMissionGroups[0].missions[0].missionJson = mission;
  }
  zeph::BigNum Burger(VipPrice vip) {
    return Get<RecipeContextAccessor>().Get("burger").GetFinalOrderPriceWithBoosts(vip).Amount();
  }
};

// Ends with two braces, one for the amount and one for the mission itself, so it has to be the
// last part of a mission's text.
std::string Coins(const char* amount, const char* currency = "SC") {
  return std::string(R"("goalValue":{"serializedAmount":")") + amount + R"(","identifier":")" + currency + "\"}}";
}

// The same evening for different missions: 3 burgers, 1 fries and 1 soup cooked; 5 burgers, one of
// them for a VIP, and 1 soup served; 3 tables; 8 eggs and 1 bun used. Cooked and served numbers
// differ, so a mission that listens to the wrong event is found out.
void ServeAnEvening(MissionWorld& world) {
  world.Fire(RecipeCookedEvent{"burger"}, 2);
  world.Fire(RecipeCookedEvent{"burger", true});
  world.Fire(RecipeCookedEvent{"fries"});
  world.Fire(RecipeCookedEvent{"soup"});
  world.Fire(CustomerServedEvent{"burger"}, 4);
  world.Fire(CustomerServedEvent{"burger", CustomerType::VIP});
  world.Fire(CustomerServedEvent{"soup"});
  world.Fire(TableServedEvent{2, 0}, 2);
  world.Fire(TableServedEvent{1, 1});
  world.Fire(ProductUsedEvent{{"egg", 2}}, 4);
  world.Fire(ProductUsedEvent{{"bun", 1}});
}

}  // namespace

TEST(MissionKinds, CountWhatTheyAreAboutAndKeepItInTheSave) {
  // Fast food is 3 burgers and 1 fries. Of the tables, the one whose second number is 1 does not
  // count, which leaves 2. The 8 eggs stop at a goal of 5.
  const std::pair<const char*, SegmentedProgress> cases[] = {
      {R"(CookRecipeMission~{"recipeIdentifier":"burger","goalValue":20})", {3, 20}},
      {R"(CookCategoryMission~{"targetCategory":"FastFood","goalValue":20})", {4, 20}},
      {R"(ServeTableMission~{"goalValue":20})", {2, 20}},
      {R"(ServeCustomerMission~{"goalValue":20})", {6, 20}},
      {R"(UseProductMission~{"productId":"egg","goalValue":20})", {8, 20}},
      {R"(UseProductMission~{"productId":"egg","goalValue":5})", {5, 5}},
  };
  for (auto& [mission, progress] : cases) {
    std::string save;
    {
      WorldWith world(mission);
      world.Start();
      ServeAnEvening(world);
      // The progress leaves this world as text, and the world ends before the next one starts.
      save = toJson(world.state);
    }
    WorldWith later(mission, save);
    later.Start();
    EXPECT_EQ(later.Mission(0)->GetSegmentedProgress(), progress) << mission;
    EXPECT_EQ(later.Mission(0)->IsGoalAchieved(), progress.value == progress.max) << mission;
  }
}

TEST(MissionKinds, AddUpPricesInTheCurrencyOfTheirGoal) {
  // Says how many served dishes of each sort must add their price.
  struct Case {
    std::string mission;
    int burgers, vipBurgers, soups;
  };
  // The goals are too high to be reached, so no sum is cut off. Soup is paid in SC, so the same
  // mission with a goal in HC stays at 0.
  const Case cases[] = {
      {R"(CookRecipeValueMission~{"recipeIdentifier":"burger",)" + Coins("1e6"), 4, 1, 0},
      {R"(CookCategoryValueMission~{"targetCategory":"Soup",)" + Coins("1e6"), 0, 0, 1},
      {R"(CookCategoryValueMission~{"targetCategory":"Soup",)" + Coins("1e6", "HC"), 0, 0, 0},
      {"ServeFoodValueMission~{" + Coins("1e6"), 4, 1, 1},
  };
  for (auto& [mission, burgers, vipBurgers, soups] : cases) {
    WorldWith world(mission);
    world.Start();
    ServeAnEvening(world);
    auto soup = world.Get<RecipeContextAccessor>().Get("soup").GetFinalOrderPriceWithBoosts(VipPrice::No).Amount();
    EXPECT_EQ(world.Mission(0)->QuorMissionBase().GetGoalHandle<zeph::BigNum>().CurrentValue(),
              world.Burger(VipPrice::No) * double(burgers) + world.Burger(VipPrice::Yes) * double(vipBurgers) +
                  soup * double(soups))
        << mission;
  }
  // Large amounts are shown as parts of a hundred: 1999 of 10,000 is 19.99 %, rounded down to 19.
  WorldWith world(R"(ServeFoodValueMission~{"currentValue":{"serializedAmount":"1999","identifier":"SC"},)" +
                  Coins("1e4"));
  world.Start();
  EXPECT_EQ(world.Mission(0)->GetSegmentedProgress(), (SegmentedProgress{19, 100}));
}

TEST(MissionKinds, CountWhatIsSpentOfTheirCurrencyAndNotWhatIsEarned) {
  // The same goal once as a whole number and once as a large number, which must behave alike.
  for (const std::string& mission : {std::string(R"(IntCurrencyUsageMission~{"currencyId":"HC","goalValue":20})"),
                                     "CurrencyUsageMission~{" + Coins("20", "HC")}) {
    std::string save;
    {
      WorldWith world(mission);
      world.Start();
      auto& economy = world.Get<EconomyContextAccessor>();
      for (auto* currency : {"HC", "SC"}) {
        // The large income must not count, nor must the 7 that are spent in the other currency.
        economy.Get(currency).AddCurrency(123456);
        for (int i = 0; i < 7; ++i) economy.Get(currency).RemoveCurrency(1);
      }
      save = toJson(world.state);
    }
    WorldWith later(mission, save);
    later.Start();
    EXPECT_NEAR(later.Mission(0)->Progress(), 7 / 20.f, 1e-4) << mission;
    EconomyAccessor& gems = later.Get<EconomyContextAccessor>().Get("HC");
    gems.AddCurrency(100);
    // 7 from the save and 12 now make 19, one short of the goal. The last gem completes it.
    gems.RemoveCurrency(12);
    EXPECT_FALSE(later.Mission(0)->IsGoalAchieved()) << mission;
    gems.RemoveCurrency(1);
    EXPECT_TRUE(later.Mission(0)->AttemptComplete()) << mission;
  }
}

TEST(MissionKinds, TheirBaseAmountsAreReadAsLargeNumbers) {
  MissionWorld world;
  // Beyond what a double can hold, which ends near 1.8e308. A text that is no number gives 0.
  world.missions.missionGeneratorParameters.serveFoodValueBaseAmount = "2.5e400";
  world.missions.missionGeneratorParameters.cookRecipeValueBaseAmount = "plenty";
  world.Start();
  auto& amounts = world.Get<MissionGeneratorParametersAccessor>();
  EXPECT_EQ(amounts.ServeFoodValueBaseAmount(), zeph::BigNum(2.5, 400));
  EXPECT_EQ(amounts.CookRecipeValueBaseAmount(), 0);
}

TEST(MissionKinds, AnUpgradeCountsFromTheLastThreshold) {
  WorldWith world(R"(UpgradeRecipeMission~{"targetRecipe":"burger","goalValue":25})");
  world.state.persistentRecipeData.Find("burger")->currentLevelState = 12;
  world.Start();
  world.SetBalance("SC", 1e12);
  world.Console({"upgrade-recipe", "burger", "4"});
  // Level 12 and 4 upgrades make 16. The bar starts from the threshold at 10, so it shows 6 of 15,
  // which is 0.4, while the segments below count the whole 16 of 25.
  EXPECT_FLOAT_EQ(world.Mission(0)->Progress(), 0.4f);
  EXPECT_EQ(world.Mission(0)->GetSegmentedProgress(), (SegmentedProgress{16, 25}));
  // Four levels bought at once are reported once.
  EXPECT_EQ(world.Heard("MissionProgressChanged"), 1);
  EXPECT_EQ(world.Mission(1)->ProgressText(), "0") << "the salad is locked";
}

TEST(MissionKinds, WhatThePlayerHasAlreadyIsReachedAtOnce) {
  // No event is fired here: the start itself compares each goal with what the player owns. The bun
  // is unlocked and has its first level, while the soup is locked and the egg has no upgrade.
  const std::pair<const char*, bool> cases[] = {
      {R"(UnlockRecipeMission~{"targetRecipe":"burger"})", true},
      {R"(UnlockRecipeMission~{"targetRecipe":"soup"})", false},
      {R"(UnlockProductMission~{"targetProduct":"bun"})", true},
      {R"(UpgradeProductMission~{"targetProduct":"bun","goalValue":1})", true},
      {R"(UpgradeProductMission~{"targetProduct":"egg","goalValue":1})", false},
  };
  for (auto& [mission, isReached] : cases) {
    WorldWith world(mission);
    world.Start();
    EXPECT_EQ(world.Mission(0)->AttemptComplete(), isReached) << mission;
  }
}

TEST(MissionKinds, CatchUpOnlyInAWorldThatWasLeftAndNotBeyondTheGoal) {
  EXPECT_EQ(MissionOfflineAccessor::ServePerMin(3, 1, 5), 8);
  EXPECT_EQ(MissionOfflineAccessor::ServePerMin(10, 10, 8), 42);

  struct Case {
    const char* recipe;
    bool wasLeft;
    std::chrono::minutes away;
    int cooked;
  };
  // A cook, a waiter and a table make 4 a minute, and half of the minutes count.
  for (auto [recipe, wasLeft, away, cooked] : {Case{"burger", true, 4min, 8},
                                               {"burger", true, 900min, 20},
                                               {"burger", false, 4min, 0},
                                               {"burger", true, -4min, 0},
                                               {"soup", true, 4min, 0}}) {
    const std::string mission =
        R"(CookRecipeMission~{"goalValue":20,"recipeIdentifier":")" + std::string(recipe) + "\"}";
    std::string save;
    {
      WorldWith world(mission);
      world.Start();
      save = toJson(world.state);
    }
    WorldWith later(mission, save);
    later.economy.trucks.incomeCoeff = 0.5f;
    // The extra second keeps the absence from falling just short of its full minutes.
    later.state.stateTimeStamp = later.loop.clock().utc() - away - 1s;
    // A newer unlocked world is what marks this one as left.
    if (wasLeft) later.universeState.unlockedWorlds.push_back("ItalyWorld");
    later.Start();
    EXPECT_EQ(dynamic_cast<QuorMission<int>&>(later.Mission(0)->QuorMissionBase()).CurrentValue(), cooked)
        << away.count();
  }
}

TEST(MissionKinds, AClockThatWasSetBackIsNoAbsence) {
  MissionWorld world;
  world.loop.frame();
  const Utc before = world.loop.clock().utc();
  // Sets the clock back by a day while the program runs. The save is stamped after that with the
  // steady time, and the day must not turn up as 1440 minutes of absence.
  static_cast<VirtualClock&>(world.loop.clock()).setUtc(before - 24h);
  world.loop.frame();
  world.state.stateTimeStamp = world.loop.clock().steadyUtc();
  world.universeState.unlockedWorlds.push_back("ItalyWorld");
  world.Start();
  EXPECT_LT(world.Get<MissionOfflineAccessor>().GetOfflineMinutes(), 1);
}

TEST(MissionKinds, AnEmptyMenuBringsNothing) {
  MissionWorld world;
  world.Start();
  // Emptied after the start, so the rate has to follow the menu as it is now.
  world.state.recipesAtDeck.clear();
  EXPECT_EQ(world.Get<MissionOfflineAccessor>().GetServeValuePerMin(), 0);
}

TEST(MissionIdentifiers, AreTheirText) {
  // Type, difficulty and the remaining parts are joined by underscores, and "burger_5" is what
  // follows the second one.
  MissionIdentifier built(MissionType::UpgradeRecipeMission, MissionDifficulty::Hard, {"burger", "5"});
  EXPECT_EQ(built, MissionIdentifier::FromString("UpgradeRecipeMission_Hard_burger_5"));
  EXPECT_EQ(built.Type(), MissionType::UpgradeRecipeMission);
  EXPECT_EQ(built.Difficulty(), MissionDifficulty::Hard);
  EXPECT_EQ(built.MissionSpecificId(), "burger_5");
  // A difficulty may also be written as a number, even one without a name.
  EXPECT_EQ(int(MissionIdentifier::FromString("Mission_12").Difficulty()), 12);
  // An empty part in the middle is kept, an empty one at the end is dropped, and a text without a
  // second part is refused.
  EXPECT_EQ(MissionIdentifier::FromString("A__B").ToString(), "A__B");
  EXPECT_EQ(MissionIdentifier::FromString("A_B_").ToString(), "A_B");
  EXPECT_THROW(MissionIdentifier::FromString("A"), std::invalid_argument);
}
