/*
 * Checks the service side of the restaurant as time passes: how often guests arrive, how satisfied
 * they are, how stock is made and what is on the menu. The tests drive it with signals and with
 * loop.run, which moves the world's clock, and read the results from signals and saved state. The
 * parts depend on each other: satisfaction and boosts change the pace of guests, while levels and
 * boosts change the pace of production. Configuration and saved state are set before Start().
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/boosts/offers/boost_trials.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/boosts/restaurant_boost_offer_manager.hpp"
#include "game/economy/service/customer_satisfaction_system.hpp"
#include "game/economy/service/customer_spawn_loop_system.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/controllers/menu_deck_controller.hpp"
#include "game/world_core/interfaces/controllers/stock_controller.hpp"
#include "support/test_world.hpp"

using namespace ladle;
using namespace ladle::world;
using testing::Contains;
using testing::ElementsAre;
using testing::FloatNear;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct Service : testing::Test, TestWorld {
  SignalBus& Signals() { return container.signals(); }
};

TEST_F(Service, GuestsComeAtThePaceOfTheLevel) {
  economy.boostsConfig.jukeboxBoostedCustomerSpawnCoeff = 2;
  Start();
  std::vector<std::pair<int, double>> guests;  // their places, and when they were sent for
  auto coming = Signals().on<CustomerSpawnRequestEvent>([&](const CustomerSpawnRequestEvent& event) {
    // Times are rounded to tenths, since a request falls on a frame and not exactly on its moment.
    guests.emplace_back(event.QueuePosition, std::round(loop.clock().time() * 10) / 10);
  });
  Signals().fire(CustomerSpawnerInitializedEvent());
  loop.run(1);
  EXPECT_THAT(guests, IsEmpty()) << "a tutorial may keep them away";

  auto& pace = Get<CustomerSpawnLoopSystem>();
  // From here on guests may come. The three places of the queue are filled at once, 0.2 seconds
  // apart, and later guests have the place -1.
  pace.SetSpawnerState(true);
  loop.run(11);
  // The spawner reports itself a second time at second 12; the queue must not be filled again.
  Signals().fire(CustomerSpawnerInitializedEvent());
  Get<BoostTrials>().Start(BoostId::JukeboxBoost);
  loop.run(8);
  Get<BoostTrials>().End(BoostId::JukeboxBoost);
  pace.ActivateOrUpdateSpawnSpeedModifier(CustomerSpawnSpeedModifier::CustomerSatisfaction, 0.5f);
  loop.run(15);
  using Guest = std::pair<int, double>;
  // The usual wait is five seconds. The jukebox, started at 12, halves it, but the wait already
  // running still ends at 16, followed by 18.5 and 21. Likewise the slowdown at 20 leaves the
  // guest of 21 alone and makes the next wait ten seconds, until 31.
  EXPECT_THAT(guests, ElementsAre(Guest(0, 1), Guest(1, 1.2), Guest(2, 1.4), Guest(-1, 6), Guest(-1, 11), Guest(-1, 16),
                                  Guest(-1, 18.5), Guest(-1, 21), Guest(-1, 31)));
}

struct Satisfaction : Service {
  Satisfaction() {
    economy.customerSatisfactionData.rateOfChange = 0.2f;
    economy.customerSatisfactionData.initialSatisfaction = 0.5f;
    economy.customerSatisfactionData.customerSpawnSpeedCoefficients = {{0.5f, 1.f}, {0.6f, 1.2f}};
  }
};

TEST_F(Satisfaction, FollowsWhatTablesGet) {
  Start();
  auto& satisfaction = Get<CustomerSatisfactionSystem>();
  std::vector<float> values{satisfaction.Satisfaction()};
  auto changing = satisfaction.SatisfactionUpdated().add([&](float value) { values.push_back(value); });
  for (float eaten : {0.6f, 1.f, 1.f}) Signals().fire(TableEmptiedEvent{eaten});
  // A full table moves the value a fifth of the way to 1: 0.46 + 0.2 * 0.54 = 0.568, then 0.6544.
  // The table with 0.6 lowers it from 0.5 to 0.46, so a partly eaten one can cost satisfaction.
  EXPECT_THAT(values, ElementsAre(0.5f, FloatNear(0.46f, 1e-6f), FloatNear(0.568f, 1e-6f), FloatNear(0.6544f, 1e-6f)));
  EXPECT_EQ(state.persistentCustomerSatisfactionData.satisfaction, values.back());
  for (int i = 0; i < 100; ++i) Signals().fire(TableEmptiedEvent{1});
  EXPECT_EQ(satisfaction.Satisfaction(), 1);
}

TEST_F(Satisfaction, OfNothingSlowsGuestsFromTheStart) {
  // The higher threshold comes first here, and both lists must keep that order. A satisfaction of
  // 0 lies below both, and the value of the lowest, 0.5, is the one that applies.
  economy.customerSatisfactionData.customerSpawnSpeedCoefficients = {{0.6f, 1.2f}, {0.3f, 0.5f}};
  state.persistentCustomerSatisfactionData = {true, 0};
  Start();
  EXPECT_THAT(Get<CustomerSatisfactionSystem>().GetThresholds(), ElementsAre(0.6f, 0.3f));
  EXPECT_THAT(Get<CustomerSatisfactionSystem>().GetValues(), ElementsAre(1.2f, 0.5f));
  int guests = 0;
  auto coming = Signals().on<CustomerSpawnRequestEvent>([&] { ++guests; });
  Get<CustomerSpawnLoopSystem>().SetSpawnerState(true);
  loop.run(22);
  // In 22 seconds guests come at about 10 and 20. At the usual pace there would be four.
  EXPECT_EQ(guests, 2) << "one in ten seconds, not in five";
}

TEST(SatisfactionAtNight, FallsEverySixHours) {
  // Each full six hours away leaves 85 percent: 24.5 hours are four steps, 0.9 * 0.522 = 0.4698,
  // and 17 hours are two, 0.8 * 0.7225 = 0.578. With 5.98 hours no step is complete and nothing is
  // lost.
  for (auto [before, hours, after] : {std::tuple(0.9f, 24.5, 0.4698f), {0.8f, 17.0, 0.578f}, {0.8f, 5.98, 0.8f}}) {
    TestWorld world;
    world.state.persistentCustomerSatisfactionData = {true, before};
    world.state.stateTimeStamp = world.loop.clock().utc() - std::chrono::seconds(long(hours * 3600));
    world.Start();
    EXPECT_NEAR(world.Get<CustomerSatisfactionSystem>().Satisfaction(), after, 1e-4) << hours;
  }
}

struct Stock : Service {
  // The bun is at level 2 with nothing in stock. Its row there allows 5 pieces and makes 12 a
  // minute, one every five seconds.
  Stock() {
    ProductEconomicData bun;
    bun.identifier = "bun";
    bun.thresholds = {1, 2, 3, 4, 5};
    bun.stockByThreshold = {4, 5, 6, 7, 8};
    bun.productionPerThreshold = {6, 12, 20, 30, 40};
    economy.products = {bun};
    economy.productLines.emplace_back().identifier = "bakery";
    economy.productLines[0].producedProducts = {"bun"};
    economy.boostsConfig.boostedCutterCuttingSpeedCoeff = 2;
    state.persistentProductLineData.Add({"bakery", true});
    state.persistentProductData.Add({"bun", true, 2, 0});
  }
  /// Starts the world with a line that does what it is told at once.
  void Open() {
    Start();
    // Production asks for a piece with this signal and does not add it to the stock itself.
    // Without the handler nothing would be stored and the limit never reached.
    cutting = Signals().on<ProductCutSignal>([this](const ProductCutSignal& event) {
      ++cuts;
      Get<ProductContextAccessor>().Get(event.ProductId).AddStock(1);
    });
  }
  int& Owned() { return state.persistentProductData[0].ownedAmount; }
  // Held as a member so that the subscription lasts beyond Open().
  Subscription cutting;
  int cuts = 0;
};

TEST_F(Stock, IsMadeUntilItIsFull) {
  Open();
  loop.run(5.1);
  EXPECT_EQ(Owned(), 1) << "12 a minute";
  loop.run(60);
  EXPECT_EQ(Owned(), 5);
  EXPECT_EQ(cuts, 5);
  // The line is full, but its waiting time has already run out, so the freed place is filled
  // within a tenth of a second and not after another five.
  Get<ProductContextAccessor>().Get("bun").SpendIngredient(1);
  loop.run(0.1);
  EXPECT_EQ(cuts, 6) << "its time had gone on";
}

TEST_F(Stock, IsMadeFasterAtHigherLevelsAndWithBoosts) {
  // Waits for one cut to get to the start of an interval, then times the whole interval up to the
  // next. The stock is emptied first because a full line stops cutting, and these loops would then
  // never end.
  auto secondsForOne = [this] {
    Owned() = 0;
    for (int before = ++cuts; cuts == before;) loop.frame();  // from one to the next
    double start = loop.clock().time();
    for (int before = cuts; cuts == before;) loop.frame();
    return loop.clock().time() - start;
  };
  Open();
  // Level 4 makes 30 a minute, one every two seconds. The boost doubles the speed to one a second,
  // and ending it must bring the two seconds back.
  state.persistentProductData[0].currentLevelState = 4;
  Signals().fireAbstract(ProductUpgradeEvent{"bun", 3, 4});
  EXPECT_NEAR(secondsForOne(), 2, 0.05) << "what its row says, and what a restart finds";
  auto& boosts = Get<BoostTrials>();
  boosts.Start(BoostId::CutterBoost);
  EXPECT_NEAR(secondsForOne(), 1, 0.05);
  boosts.End(BoostId::CutterBoost);
  EXPECT_NEAR(secondsForOne(), 2, 0.05);
}

TEST_F(Stock, NeverHasMoreOrLessThanThereCanBe) {
  Start();
  auto& stock = Get<IStockController>();
  // The sign is ignored when adding, so -3 gives 3 pieces. Removing 4 of 3 is refused whole, while
  // adding 9 fills the stock to its limit of 5 and drops the rest.
  stock.AddStock("bun", -3);
  EXPECT_EQ(Owned(), 3);
  stock.RemoveStock("bun", 4);
  EXPECT_EQ(Owned(), 3);
  EXPECT_THAT(logged, Contains(HasSubstr("Attempted to remove unavailable stock.")));
  stock.AddStock("bun", 9);
  EXPECT_EQ(Owned(), 5);
  EXPECT_THROW(stock.AddStock("gold", 1), std::out_of_range);
}

TEST_F(Service, TheFirstFourRecipesGoOnTheMenuByThemselves) {
  for (std::string id : {"a", "b", "c", "d", "e"}) {
    economy.recipes.emplace_back().identifier = id;
    state.persistentRecipeData.Add({id, id == "b"});
  }
  Start();
  EXPECT_THAT(state.recipesAtDeck, ElementsAre("b"));
  // "e" is the fifth recipe in the configuration and stays off the menu although there is room;
  // "c" is among the first four and is added.
  for (std::string id : {"e", "c"}) Signals().fireAbstract(RecipeUnlockedEvent{id});
  EXPECT_THAT(state.recipesAtDeck, ElementsAre("b", "c"));

  auto& menu = Get<IMenuDeckController>();
  // "e" takes the very place of "b", the first one. With "a" and "d" the menu has its four
  // recipes, so "b" no longer fits and the attempt is logged.
  menu.ChangeMenuDeck("e", "b");
  menu.AddToMenuDeck("a");
  menu.AddToMenuDeck("d");
  menu.AddToMenuDeck("b");
  EXPECT_THAT(logged, Contains(HasSubstr("deck hit the limit")));
  // There is no "soup" to replace, so the menu must stay as it was.
  menu.ChangeMenuDeck("e", "soup");
  EXPECT_THAT(logged, Contains(HasSubstr("not on the Deck")));
  EXPECT_THAT(state.recipesAtDeck, ElementsAre("e", "c", "a", "d"));
}

}  // namespace
