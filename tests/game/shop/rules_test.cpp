#include <cstdlib>
#include <ctime>
#include <optional>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/economy/boosts/revenue_boost.hpp"
#include "game/economy/rewards/restaurant_manager_system.hpp"
#include "game/shop/free_shop_items.hpp"
#include "game/shop/purchase_realizer_system.hpp"
#include "game/shop/shop_items.hpp"
#include "game/shop/shop_mapping_accessor.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/controllers/currency_controller.hpp"
#include "kernel/time_zone.hpp"
#include "support/finish.hpp"
#include "support/test_world.hpp"

namespace ladle::world {
namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

struct ShopRules : testing::Test, TestWorld {
  VirtualClock& clock = static_cast<VirtualClock&>(loop.clock());
};

TEST_F(ShopRules, FreeItemsReturnAtThePlayersMidnight) {
  const Utc day = std::chrono::sys_days(std::chrono::March / 29 / 2026);
  clock.setZone(1h);
  clock.setUtc(day - 30min);  // half past midnight
  Start();
  auto& free = Get<FreeShopItemsAccessor>();
  bool exists = false;
  Subscription listening = free.RegisterToFreeClaimExists([&](bool now) { exists = now; });

  struct Day {
    std::chrono::minutes zone;
    Utc end;
  };
  // Summer time begins, stays, and ends: days of 23, 24 and 25 hours.
  for (auto [zone, end] : {Day{2h, day + 22h}, Day{2h, day + 46h}, Day{1h, day + 71h}}) {
    EXPECT_TRUE(exists);
    free.SetActiveIndex(3, "HC");
    free.SetActiveIndex(3, "DT");
    free.SetSCRewardClaimed(true);
    clock.setZone(zone);
    clock.setUtc(end - 3s);
    loop.run(2);
    EXPECT_FALSE(exists);
    loop.run(2);
    EXPECT_TRUE(exists && free.GetActiveIndex("HC") == 0 && free.GetActiveIndex("DT") == 0);
    EXPECT_FALSE(free.IsSCRewardClaimed());
  }
}

TEST_F(ShopRules, FreeItemsReturnAtTheNextMidnightThoughTheClockWasAheadOrThePlayerHasFlownWest) {
  const Utc day = std::chrono::sys_days(std::chrono::March / 10 / 2026);
  Start();
  auto& free = Get<FreeShopItemsAccessor>();
  struct Claim {
    Utc now;
    std::chrono::minutes zone;
  };
  for (Claim claim : {Claim{day + 400 * 24h, 0h}, Claim{day + 12h, 14h}}) {
    clock.setUtc(claim.now);
    clock.setZone(claim.zone);
    loop.run(1);
    free.SetActiveIndex(3, "HC");
    clock.setUtc(day + 13h);
    clock.setZone(0h);
    loop.run(1);
    EXPECT_EQ(free.GetActiveIndex("HC"), 3) << "it is no new day";
    EXPECT_NEAR(double(free.RemainingTime() / 1min), 11 * 60, 1);
    clock.setUtc(day + 24h);
    loop.run(1);
    EXPECT_EQ(free.GetActiveIndex("HC"), 0);
  }
}

TEST_F(ShopRules, TheCountdownForeseesThatTheClocksChange) {
  using namespace std::chrono;
  struct Case {
    const char* rules;
    sys_days day;
    hours zone, left;  // at the midnight that begins the day
  };
  const char *atNight = "CET-1CEST,M3.5.0,M10.5.0/3", *atMidnight = "CET-1CEST,M3.5.0/0,M10.5.0/0";
  Start();
  for (auto [rules, day, zone, left] : {Case{atNight, March / 29 / 2026, 1h, 23h},
                                        {atNight, October / 25 / 2026, 2h, 25h},
                                        {atMidnight, March / 27 / 2027, 1h, 24h},
                                        {atMidnight, October / 30 / 2027, 2h, 25h}}) {
    DeviceZone device(rules);
    clock.setZone(zone);
    clock.setUtc(day - zone);
    loop.run(1);
    EXPECT_NEAR(double(Get<FreeShopItemsAccessor>().RemainingTime().count()), double(left / 1s), 2) << rules;
  }
}

TEST_F(ShopRules, RemovesTheLaterOfTwoPendingPurchases) {
  universeState.pendingPurchasedItemsData = {{"a", "1", "", false, ""}, {"a", "2", "", false, ""}};
  Start();
  auto& shop = Get<HCShopContextAccessor>();
  shop.RemovePendingPurchasedItems("b");
  shop.RemovePendingPurchasedItems("a");
  ASSERT_EQ(shop.GetPendingPurchasedItems().size(), 1u);
  EXPECT_EQ(shop.GetPendingPurchasedItems()[0].lastTransactionID, "1");
}

TEST_F(ShopRules, ChoosesTheFirstLayoutWithRoom) {
  universeData.shopVisualData.shopItemsHolders = {{3, "Three"}, {4, "Four"}, {6, "Six"}};
  Start();
  auto& shop = Get<HCShopContextAccessor>();
  EXPECT_EQ(shop.GetItemHolderAddress(4, "BT"), "Four");
  EXPECT_EQ(shop.GetItemHolderAddress(5, "DT"), "SixWithFreeItems");
  EXPECT_THROW(shop.GetItemHolderAddress(7, "HC"), std::out_of_range);
}

TEST_F(ShopRules, SellsAPackForCoinsOnlyToWhoHasThem) {
  universeData.identifiedCurrencyValues = {{"cost", {"SC", -100}}, {"goods", {"BT", -2}}, {"cost", {"SC", 1}}};
  universeData.scShopData.push_back({"cost", "goods", false, "", "", ""});
  Start();
  EXPECT_THAT(logged, Contains(HasSubstr("cost was listed twice")));
  SCShopItemAccessor& pack = *Get<SCShopContextAccessor>().GetShopItemAccessor(-1);
  std::vector<bool> heard;
  Subscription listening = pack.CanAffordEventHandle().add([&](bool can) { heard.push_back(can); });
  Get<ICurrencyController>().ChangeCurrency({"SC", 150});
  pack.AttemptPurchase();
  pack.AttemptPurchase();
  EXPECT_THAT(heard, ElementsAre(true, false));
  EXPECT_EQ(Balance("SC").ToInt(), 50);
  EXPECT_EQ(Balance("BT").ToInt(), 2);
}

struct Realizing : ShopRules, IOfferCatalogue {
  static ShopOfferContentWrapper Currency(const std::string& id, int amount) {
    return {OfferContentData({id, amount})};
  }
  static ShopOfferContentWrapper Hours(ShopContentType type) {
    ShopOfferContentWrapper content{{}, 24};
    content.OfferContentData.contentType = type;
    content.OfferContentData.managerOfferContent = {8, 72, ""};
    return content;
  }
  std::vector<Offer> OffersOfThisWorld() override {
    using enum ShopContentType;
    return {{"All", "all", {Currency("HC", -300), Hours(RevenueBoostOffer), Hours(ManagerOffer)}},
            {"Again", "all", {Currency("HC", 1)}},
            {"Broken", "broken", {Currency("HC", 5), Currency("Pearls", 5)}}};
  }

  Realization Realize(const std::string& product, ProductKind kind) {
    ShopMappingAccessor mapping(universeData, universeState, state, *this, this, logger);
    mapping.Initialize();
    auto realizer =
        makeOwned<PurchaseRealizerSystem>(Get<ICurrencyController>(), Get<EconomyContextAccessor>(), mapping,
                                          Get<RestaurantManagerSystem>(), Get<RevenueBoostAccessor>(), *this, logger);
    return finish(realizer->RealizePurchase(product, kind, [this] {
      ++grants;
      throw std::runtime_error("a listener fails");
    }));
  }
  int grants = 0;
};

TEST_F(Realizing, GrantsEveryContentAndTellsItOnce) {
  Start();
  EXPECT_EQ(Realize("all", ProductKind::MultiContent), Realization::GrantedAndSaved);
  EXPECT_EQ(grants, 1);
  EXPECT_EQ(Balance("HC").ToInt(), 300);
  EXPECT_EQ(Get<RevenueBoostAccessor>().GetInvocationTimeOfRevenueEvent(), clock.utc() + 24h);
  EXPECT_THAT(signals, Contains("ManagerActivatedEvent"));
}

TEST_F(Realizing, GrantsElsewhereTheManagerOfAWorldThatThisSaveHasNotReached) {
  OfferContentData manager;
  manager.contentType = ShopContentType::ManagerOffer;
  manager.managerOfferContent.totalExistTime = 72;
  universeState.pendingPurchasedItemsData = {{"italian", "1", "x", true, "", {manager}, 0, "ItalyWorld"}};
  Start();
  universeState.unlockedWorlds = {"USWorld", "ItalyWorld"};
  EXPECT_EQ(Realize("italian", ProductKind::MultiContent), Realization::NothingGranted);
  universeState.unlockedWorlds = {"USWorld"};
  EXPECT_EQ(Realize("italian", ProductKind::MultiContent), Realization::GrantedAndSaved);
  EXPECT_THAT(signals, Contains("ManagerActivatedEvent"));
}

TEST_F(Realizing, GrantsNothingOfWhatItCannotGrantWhole) {
  Start();
  EXPECT_EQ(Realize("broken", ProductKind::MultiContent), Realization::NothingGranted);
  EXPECT_EQ(Realize("unknown", ProductKind::MultiContent), Realization::NothingGranted);
  EXPECT_EQ(Realize("all", ProductKind::SingleCurrency), Realization::NothingGranted);
  EXPECT_EQ(grants, 0);
  EXPECT_EQ(Balance("HC").ToInt(), 0);
}

}  // namespace
}  // namespace ladle::world
