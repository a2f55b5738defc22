#include <gmock/gmock.h>

#include "foundation/logging/logger.hpp"
#include "game/boosts/offers/boost_trials.hpp"
#include "game/boosts/offers/delivery_boost_data_provider.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/economy/boosts/boost_offer_manager.hpp"
#include "game/economy/boosts/restaurant_boost_offer_manager.hpp"
#include "game/economy/boosts/revenue_boost.hpp"
#include "game/world_core/console/game_console.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/controllers/stock_controller.hpp"
#include "game/world_core/timelines/persistent_timers.hpp"
#include "kernel/completion.hpp"
#include "kernel/console.hpp"
#include "support/running_game.hpp"
#include "support/test_world.hpp"

namespace ladle::world {
namespace {

using namespace testing;
using namespace std::chrono_literals;
using enum BoostStateEnum;

/// Writes down what it hears: "+4" when the state of that number starts, "-4" when it ends, in capitals as generator.
struct Witness : ICookBoostOfferListener, IBoostGenerator {
  void StateStarted(BoostStateEnum state, const CookBoostData&) override {
    if (fails) throw std::runtime_error("burnt");
    Note("+", state);
  }
  void StateEnded(BoostStateEnum state, const CookBoostData&) override { Note("-", state); }
  void StateStarted(int, BoostStateEnum state) override { Note("(", state); }
  void StateEnded(int, BoostStateEnum) override { heard += ")"; }
  void Note(const char* sign, BoostStateEnum state) { heard += sign + std::to_string(int(state)); }
  std::string heard;
  bool fails = false;
};

struct Player : Witness, IBoostOfferAcceptor, Lifetime {
  Task<> ReadyToContinue(int, BoostStateEnum) override { co_await answer; }
  bool IsAccepted(int) override { return true; }
  Completion<> answer;
};

/// A machine of its own, for which nobody else has registered.
struct Offers : Test, TestWorld {
  Offers() {
    Start();
    machine = makeOwned<BoostOfferManager>(Get<zeph::IZephLogger>());
  }
  Subscription Register(Witness& witness, BoostStates states) {
    return RestaurantBoostOfferManager(*machine).RegisterToCookBoost(witness, states);
  }
  bool Offer() { return machine->RequestOfferStart(int(BoostId::CookBoost), MakeBoostData(BoostId::CookBoost)); }
  Owned<BoostOfferManager> machine;
  Witness witness;
  Owned<Player> player = makeOwned<Player>();
};

TEST_F(Offers, ThatNobodyHoldsAreRejectedAtOnce) {
  auto generating = machine->SetBoostGenerator(witness);
  auto listening = Register(witness, {BoostOffered, BoostActive});
  EXPECT_TRUE(Offer());
  EXPECT_EQ(witness.heard, "(1)(2)(3)(4+4-4)(8)(0)");
}

TEST_F(Offers, WaitForThePlayer) {
  auto generating = machine->SetBoostGenerator(witness);
  auto answering = Register(*player, {BoostOffered});
  Offer();
  EXPECT_FALSE(Offer());
  EXPECT_EQ(witness.heard, "(1)(2)(3)(4");
  auto late = Register(witness, {BoostOffered});
  player->answer.set();
  EXPECT_EQ(witness.heard, "(1)(2)(3)(4-4)(5)(6)(7)(0)");
  EXPECT_TRUE(Offer());
}

TEST_F(Offers, OutliveAListenerThatFailsButNotADelayer) {
  witness.fails = true;
  auto first = Register(witness, {BoostOffered}), second = Register(*player, {BoostOffered});
  Offer();
  EXPECT_EQ(player->heard, "");
  player->answer.fail(std::make_exception_ptr(std::runtime_error("gone")));
  loop.run(1);
  EXPECT_FALSE(Offer());
  EXPECT_THAT(logged, AllOf(Contains(HasSubstr("burnt")), Contains(HasSubstr("BoostState.WaitControllers gone"))));
}

TEST_F(Offers, TellOfADelayerThatGivesUp) {
  auto answering = Register(*player, {BoostOffered});
  Offer();
  std::string warnings;
  auto listening = console::listen([&](console::Severity, std::string_view text) { warnings += text; });
  player->answer.cancel();
  loop.run(1);
  EXPECT_FALSE(Offer());
  EXPECT_THAT(warnings, HasSubstr("boost 1 goes no further"));
}

TEST_F(Offers, CanBeForcedOn) {
  auto answering = Register(*player, {BoostOffered});
  Offer();
  machine->ForceChangeOfferState(int(BoostId::CookBoost), MakeBoostData(BoostId::CookBoost), BoostOfferRejecting);
  player->answer.set();
  EXPECT_EQ(player->heard, "+4-4");
  EXPECT_TRUE(Offer());
}

TEST_F(Offers, AreSwitchedOnOnceAndRemembered) {
  auto& boosts = Get<BoostContextAccessor>();
  int calls = 0;
  auto listening = boosts.RegisterToBoostGenerationEnable([&] { ++calls; });
  for (int i = 0; i < 2; ++i) boosts.AttemptEnableBoostGenerationSystem();
  EXPECT_EQ(calls, 1);
  for (auto* type : {"DeliveryBoost", "VIPBoost"}) boosts.BoostUsedForFirstTime(type);
  EXPECT_TRUE(boosts.BoostSystemEnabled() && boosts.VIPBoostUsed());
  EXPECT_FALSE(boosts.CookBoostUsed());
  EXPECT_THROW(boosts.Get(""), std::out_of_range);
}

TEST(DoubleRevenue, AnOfferFillsUpToTheMaximumAndNeverShortens) {
  for (auto [before, after] : {std::pair(0s, 900s), {600s, 1500s}, {1200s, 1799s}, {2400s, 2400s}}) {
    TestWorld world;
    world.economy.boostsConfig.revenueBoostDurationIncreasePerUse = 15;
    world.economy.boostsConfig.revenueBoostMaxDuration = 30;
    world.Start();
    auto& revenue = world.Get<RevenueBoostAccessor>();
    if (before > 0s) revenue.AddDurationToRevenueWithDuration(float(before.count()) / 3600);
    revenue.AddDurationToRevenueFromBoost();
    EXPECT_EQ(revenue.RemainingTime(), after) << before.count();
  }
}

TEST(DoubleRevenue, HoursBoughtInTheLastSecondAreKept) {
  TestWorld world;
  world.Start();
  auto& revenue = world.Get<RevenueBoostAccessor>();
  int turns = 0;
  auto listening = revenue.RegisterToActiveStatusChanged([&] { ++turns; });
  revenue.AddDurationToRevenueWithDuration(10 / 3600.f);
  world.loop.run(9.7);
  EXPECT_FALSE(revenue.IsActive());
  revenue.AddDurationToRevenueWithDuration(2);
  world.loop.run(5);
  EXPECT_TRUE(revenue.IsActive() && revenue.HasRevenueEventInData());
  EXPECT_EQ(turns, 3);
}

TEST(DoubleRevenue, StandsStillInAPauseAlsoWhenItComesFromTheSave) {
  TestWorld world;
  Utc now = world.loop.clock().utc();
  world.universeState.persistentUnlockTimeData.push_back({"REVENUE", "Revenue", "Revenue", now + 10min, now});
  world.Start();
  world.Get<UniversalTimers>().Pause();
  world.loop.run(300);
  world.Get<UniversalTimers>().Resume();
  world.loop.run(1);
  EXPECT_GT(world.Get<RevenueBoostAccessor>().RemainingTime(), 590s);
}

TEST(DoubleRevenue, GoesOnAfterARestart) {
  RunningGame game;
  auto price = [&] {
    return game.Get<RecipeContextAccessor>()
        .Get("burger")
        .GetFinalOrderPriceWithBoosts(VipPrice::No)
        .Amount()
        .ToFloat();
  };
  float plain = price();
  game.Do("console double-revenue 10");
  game.Restart();
  EXPECT_FLOAT_EQ(price(), 2 * plain);
}

struct StockBoost : Test, TestWorld {
  StockBoost() {
    economy.boostsConfig.stockBoostMinAmount = 10;
    economy.boostsConfig.stockBoostMaxAmount = 50;
    economy.boostsConfig.stockBoostAmountCoeff = 0.5f;
    economy.productLines.emplace_back().identifier = "PL1";
    state.persistentProductLineData.Add({"PL1", true});
    for (auto [name, shelf] : {std::pair("bun", 30), {"egg", 8}, {"ham", 200}}) {
      auto& product = economy.products.emplace_back();
      product.identifier = name;
      product.thresholds = {1};
      product.stockByThreshold = {shelf};
      product.productionPerThreshold = {1};
      economy.productLines[0].producedProducts.push_back(name);
      state.persistentProductData.Add({name, true, 1, 0});
    }
  }
  ProductAccessor& Product(const char* name) { return Get<ProductContextAccessor>().Get(name); }
  void Offer() {
    EXPECT_TRUE(Get<BoostTrials>().Start(BoostId::StockBoost, 0));
    loop.run(1);
  }
};

TEST_F(StockBoost, BringsTheLastEmptyProductThatHasNoneYet) {
  Start();
  for (auto [name, amount] : {std::pair("ham", 50), {"egg", 10}, {"bun", 15}}) {
    Offer();
    EXPECT_EQ(Product(name).GetBoostedProductAmount(), amount) << name;
  }
}

TEST_F(StockBoost, WaitsForAShortage) {
  for (auto& product : state.persistentProductData) product.ownedAmount = 1;
  Start();
  Offer();
  Product("egg").SpendIngredient(1);
  loop.run(1);
  EXPECT_TRUE(state.persistentBoostedStockData.empty());
  container.signals().fire(NotEnoughIngredientEvent{"egg"});
  loop.run(1);
  EXPECT_EQ(Product("egg").GetBoostedProductAmount(), 10);
}

TEST_F(StockBoost, HelpsWithADelivery) {
  auto& toast = economy.recipes.emplace_back();
  toast.identifier = "toast";
  toast.thresholds = {1};
  toast.orderPriceMultiplierByThreshold = {1};
  toast.orderPriceFunction = toast.upgradeFunction = {"10", 1, "SC"};
  toast.ingredientProducts = {{"egg", 1}, {"bun", 3}};
  state.persistentRecipeData.Add({"toast", true, 1});
  state.persistentCooksData.ownedAmount = 3;
  state.persistentProductData[0].ownedAmount = 5;
  state.persistentProductData[1].ownedAmount = 2;
  economy.boosts.push_back({"DeliveryBoost", 120, 30, {}});
  Start();
  Get<BoostTrials>().Offer("DeliveryBoost");
  EXPECT_EQ(Get<DeliveryBoostDataProvider>().DeliveryAmount(), 6);
  Offer();
  EXPECT_EQ(Product("bun").GetBoostedProductAmount(), 15) << "though the ham has run out";
}

}  // namespace
}  // namespace ladle::world
