/*
 * Checks buying things for the restaurant: what is refused and why, what opens at once, what needs
 * time, and what it costs. Each test starts the shared world, buys through the purchase
 * controller, and then looks at balances, unlock flags, timers and signals. Something with an
 * unlock time passes through three stages: paid for with a timer running, timer over but not yet
 * taken, and opened by the unlock controller. A refused purchase of a line, table or cook comes
 * back as a Refusal, while a refused product purchase returns normally and leaves the state
 * unchanged.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/exceptions.hpp"
#include "game/world_core/interfaces/controllers/purchase_controller.hpp"
#include "game/world_core/interfaces/controllers/unlock_controller.hpp"
#include "game/world_core/interfaces/price_override_manager.hpp"
#include "support/test_world.hpp"

using namespace ladle;
using namespace ladle::world;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// Two lines, of which the bakery comes at once; three tables, the last of which takes an hour; cooks.
struct Purchases : testing::Test, TestWorld {
  // Fills configuration and saved state but does not start the world, so a test calls Start()
  // itself. The 500 SC pay for the bakery at 100 but not for the garden at 1000.
  Purchases() {
    for (auto [line, product, price] : {std::tuple("bakery", "bun", 100), {"garden", "leek", 1000}}) {
      economy.productLines.push_back({line, {product}, {"SC", price}, {}, 1});
      economy.products.emplace_back().identifier = product;
      economy.products.back().stockByThreshold = {10};
      economy.products.back().productionPerThreshold = {12};
      economy.products.back().unlockPrice = {"SC", 1000};
      state.persistentProductLineData.Add({line, false});
      state.persistentProductData.Add({product, false});
    }
    economy.tables.unlockPrices = {{"SC", 10}, {"SC", 20}, {"SC", 30}};
    // Times are days, hours, minutes and seconds, so the third table takes an hour. An empty entry
    // means it opens on purchase.
    economy.tables.unlockTimes = {{}, {}, {0, 1, 0, 0}};
    state.persistentTablesData.isUnlocked = {true, false, false};
    economy.cooks.maximumCookCount = 3;
    economy.cooks.purchasePrices = {{"SC", 1}, {"SC", 2}, {"SC", 3}};
    economy.cooks.unlockTimes = {{}, {}, {0, 0, 5, 0}};
    // Two of three cooks are there, so the next purchase uses the entries at index 2: a price of 3
    // and a wait of five minutes.
    state.persistentCooksData.ownedAmount = 2;
    SetBalance("SC", 500);
  }
  IPurchaseController& Shop() { return Get<IPurchaseController>(); }
  /// What the player is told, or "nothing".
  std::string Refused(std::function<void()> purchase) {
    // Catches a Refusal and nothing else, so that an error such as std::out_of_range still reaches
    // the test.
    try {
      purchase();
    } catch (const Refusal& refusal) {
      return std::string(enumName(refusal.Why()));
    }
    return "nothing";
  }
};

TEST_F(Purchases, SomeThingsComeAtOnce) {
  Start();
  Shop().PurchaseProductLine("bakery", 7);
  // The money goes first, then the line opens, then its product. All of this happens inside the
  // call, before any frame runs.
  EXPECT_THAT(signals, ElementsAre("CurrencyChangedEvent", "UnlockHappenedAnalyticsEvent", "ProductLineUnlockedEvent",
                                   "UnlockRealizeAnalyticEvent", "ProductUnlockedEvent"));
  EXPECT_TRUE(state.persistentProductData[0].isUnlocked) << "the line's first product comes with it";
  EXPECT_EQ(saver.saves, 0) << "no save has the price without the goods";
  loop.frame();
  EXPECT_EQ(saver.saves, 1);
  EXPECT_EQ(Balance("SC"), 400);
  EXPECT_EQ(Refused([this] { Shop().PurchaseProductLine("bakery", 7); }), "AlreadyOwned");
  // After the bakery 400 are left, so the garden at 1000 is too expensive. Table numbers run from
  // 0 to 2, which makes both 3 and -1 "NoMore", while an unknown line name is an error and throws.
  EXPECT_EQ(Refused([this] { Shop().PurchaseProductLine("garden", 7); }), "TooExpensive");
  EXPECT_EQ(Refused([this] { Shop().PurchaseTable(3, 7); }), "NoMore");
  EXPECT_EQ(Refused([this] { Shop().PurchaseTable(-1, 7); }), "NoMore");
  EXPECT_THROW(Shop().PurchaseProductLine("mine", 7), std::out_of_range);
  EXPECT_EQ(Balance("SC"), 400);
}

TEST_F(Purchases, OthersTakeTheirTimeAndThenATap) {
  Start();
  std::vector<std::string> bought;
  // Listens for the interface, not for TablePurchasedEvent, so the handler hears of a purchase
  // through its general description.
  auto listening = container.signals().on<IPurchaseEvent>(
      [&](const IPurchaseEvent& event) { bought = {event.Type, event.Identifier, event.TimelineEventIdentifier}; });
  Shop().PurchaseTable(2, 7);
  EXPECT_THAT(bought, ElementsAre("Table", "2", "2@3"));
  EXPECT_EQ(signals.back(), "TablePurchasedEvent");
  ASSERT_EQ(state.persistentUnlockTimeData.size(), 1u);
  EXPECT_EQ(state.persistentUnlockTimeData[0].completionTime, TimeStamp(loop.clock().utc() + std::chrono::hours(1)));

  auto buyAgain = [this] { Shop().PurchaseTable(2, 7); };
  EXPECT_EQ(Refused(buyAgain), "OnItsWay");
  // One second more than the hour. The timer is removed then, but the table stays locked until
  // UnlockTable is called, and buying it again is refused in both stages.
  loop.run(3601);
  EXPECT_THAT(state.persistentUnlockTimeData, IsEmpty());
  EXPECT_FALSE(state.persistentTablesData.isUnlocked[2]);
  EXPECT_EQ(Refused(buyAgain), "OnItsWay") << "he has not taken it yet";
  Get<IUnlockController>().UnlockTable(2);
  EXPECT_TRUE(state.persistentTablesData.isUnlocked[2]);
  EXPECT_EQ(Refused(buyAgain), "AlreadyOwned");
  // The table's 30 were taken once from 500; the refused attempts cost nothing.
  EXPECT_EQ(Balance("SC"), 470);
}

TEST_F(Purchases, StaffIsCounted) {
  Start();
  std::string told;
  auto listening = container.signals().on<UnlockHappenedAnalyticsEvent>(
      [&](const auto& event) { told = event.EventName + " " + event.ProgressionID + " " + event.Cost; });
  Shop().PurchaseCook(7);
  // The cook is reported under 2, the number owned before the purchase, which is also the index of
  // his price.
  EXPECT_EQ(told, "Progression_Unlock_Cook 2 3e0-SC");
  EXPECT_EQ(Balance("SC"), 497);
  ASSERT_EQ(state.persistentUnlockTimeData.size(), 1u);
  EXPECT_EQ(state.persistentUnlockTimeData[0].identifier, "static@5");
  // The purchase starts a timer and leaves the count alone. UnlockCook raises it to 3 after the
  // five minutes, and that is the maximum.
  EXPECT_EQ(state.persistentCooksData.ownedAmount, 2);
  loop.run(301);
  Get<IUnlockController>().UnlockCook();
  EXPECT_EQ(state.persistentCooksData.ownedAmount, 3);
  EXPECT_EQ(Refused([this] { Shop().PurchaseCook(7); }), "NoMore");
}

TEST_F(Purchases, ProductsNeedTheirLineAndMayCostWhatATutorialSays) {
  Start();
  SetBalance("SC", 50);
  // The garden line is still locked, so the product is refused with a log entry and no exception.
  Shop().PurchaseProduct("leek");
  EXPECT_THAT(logged, Contains(HasSubstr("Attempted to purchase product that cannot be purchased.")));
  state.persistentProductLineData[1].isUnlocked = true;
  Shop().PurchaseProduct("leek");
  EXPECT_FALSE(state.persistentProductData[1].isUnlocked) << "1000 are too much";
  // The override replaces the 1000 by 10, which the 50 can pay, leaving 40.
  Get<IPriceOverrideManager>().AddOverridenPrice(
      {{SpendType::Purchase, SpendableType::Product, "leek", -1}, {"SC", 10}});
  Shop().PurchaseProduct("leek");
  EXPECT_TRUE(state.persistentProductData[1].isUnlocked);
  EXPECT_EQ(Balance("SC"), 40);
}

TEST_F(Purchases, TheRestCanBePaidInHardCurrency) {
  Start();
  SetBalance("SC", 5);
  SetBalance("HC", 2);
  // The table costs 20 SC. The caller says how the payment is split: 5 SC from the balance and the
  // rest in HC.
  auto buy = [this](int hard) { Shop().PurchaseTableWithHC(1, 7, {"SC", 5}, {"HC", hard}); };
  // With 2 HC in hand a price of 3 fails, and the 5 SC must stay too: both parts are taken or
  // neither.
  EXPECT_EQ(Refused([&] { buy(3); }), "TooExpensive");
  EXPECT_EQ(Balance("SC"), 5);
  std::string cost;
  auto listening = container.signals().on<UnlockHappenedAnalyticsEvent>([&](const auto& event) { cost = event.Cost; });
  buy(2);
  // When hard currency is part of the payment, the reported cost names that part and not the 5 SC.
  EXPECT_EQ(cost, "2e0-HC");
  EXPECT_TRUE(state.persistentTablesData.isUnlocked[1]);
  EXPECT_EQ(Balance("SC") + Balance("HC"), 0);
}

TEST_F(Purchases, WhoHasPaidMoneySeesNoMoreAdvertisements) {
  Start();
  EXPECT_FALSE(advertisements.areDisabled);
  // One call must set both the saved flag and the switch for advertisements, with no frame in
  // between.
  Shop().SetUserIsAPayer();
  EXPECT_TRUE(advertisements.areDisabled);
  EXPECT_TRUE(universeState.isUserPayer);
}

}  // namespace
