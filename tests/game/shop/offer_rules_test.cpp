#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/shop/offers/shop_offer_accessors.hpp"
#include "game/shop/offers/shop_offer_installer.hpp"
#include "game/shop/offers/shop_offer_manager.hpp"
#include "game/shop/offers/shop_offer_prices.hpp"
#include "game/shop/ui/content_cell.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "support/test_world.hpp"

namespace ladle::world {
namespace {

using namespace std::chrono_literals;
using enum ShopOfferState;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

struct Offers {
  ShopOffersData definitions;
  ShopOfferInstaller installer;
};

struct OfferRules : testing::Test, Offers, TestWorld {
  /// Offered for two hours and active for one.
  SingleShopOfferData& Define(const std::string& id, ShopContentType type = ShopContentType::CurrencyOffer) {
    auto offer = std::make_shared<SingleShopOfferData>();
    offer->identifier = id;
    offer->shopOfferWorldId = "USWorld";
    offer->offerDuration = 2;
    offer->offerActivationDuration = 1;
    offer->offerContents.emplace_back().contentType = type;
    definitions.enabledShopOffers.push_back({id, id, offer});
    return *offer;
  }
  ShopOfferManager& Begin() {
    definitions.ConstructCollections();
    container.bindInstance<const ShopOffersData>(definitions);
    installer.Install(container);
    Start();
    return Get<ShopOfferManager>();
  }
  ShopOfferAccessor& Offer(const std::string& id) { return *Get<ShopOfferContextAccessor>().GetAccessor(id); }
  ShopOfferState StateOf(const std::string& id) { return Offer(id).OfferState(); }
  void Pass(std::chrono::seconds time) {
    static_cast<VirtualClock&>(loop.clock()).sleep(time);
    loop.frame();
    loop.frame();
  }
  std::vector<std::string> Timers() {
    std::vector<std::string> keys;
    for (auto& timer : Get<IPersistentEventSaver>().GetSavedTimers()) keys.push_back(timer.Identifier);
    return keys;
  }
};

TEST_F(OfferRules, EachStateHasItsOwnTimerAndNoOther) {
  Define("a");
  ShopOfferManager& manager = Begin();
  manager.TriggerOffer("a");
  EXPECT_THAT(Timers(), ElementsAre("SHOP_OFFER@20@a"));
  Pass(119min);
  manager.OfferPurchased("a");
  EXPECT_THAT(Timers(), IsEmpty());
  Pass(2h);
  manager.TriggerOffer("a");
  EXPECT_EQ(StateOf("a"), IsPurchased) << "neither time nor a trigger takes what is paid for";
  EXPECT_THROW(Offer("a").GetRemainingTime(), std::logic_error);

  manager.ActivateOffer("a");
  EXPECT_THAT(Timers(), ElementsAre("SHOP_OFFER@40@a"));
  Pass(61min);
  EXPECT_EQ(StateOf("a"), Over);
  manager.TriggerOffer("a");
  Pass(121min);
  EXPECT_EQ(StateOf("a"), TimedOut);
  EXPECT_THAT(Timers(), IsEmpty());
}

TEST_F(OfferRules, AnInstantOfferPassesThroughActive) {
  Define("a").isInstant = true;
  ShopOfferManager& manager = Begin();
  std::vector<std::string> heard;
  Subscriptions listening;
  manager.TriggerOffer("a");
  for (ShopOfferState watched : {Offered, TimedOut, ShopOfferState::IsActive, Over})
    listening += manager.RegisterToOfferStateChanged(watched, [&, watched](auto&, bool hasStarted) {
      heard.push_back((hasStarted ? "+" : "-") + std::to_string(int(watched)));
    });
  manager.ActivateOffer("a");
  EXPECT_THAT(heard, ElementsAre("+20", "-20", "+40", "-40", "+50"));
  EXPECT_THAT(Timers(), IsEmpty());
}

TEST_F(OfferRules, AdmitsFourAtOnce) {
  for (auto* id : {"a", "b", "c", "d", "e"}) Define(id);
  Define("abroad").shopOfferWorldId = "ItalyWorld";
  ShopOfferManager& manager = Begin();
  for (auto* id : {"abroad", "a", "b", "c", "d", "e"}) manager.TriggerOffer(id);
  EXPECT_EQ(StateOf("d"), Offered);
  EXPECT_EQ(StateOf("e"), NotOffered);
  EXPECT_THAT(logged, Contains(testing::HasSubstr("Limit Surpassed. Not Offering Offer: e")));
  EXPECT_THROW(manager.TriggerOffer("nothing"), std::invalid_argument);
}

TEST_F(OfferRules, HasOneOfferOfDoubleRevenueAtATime) {
  Define("day", ShopContentType::RevenueBoostOffer);
  Define("week", ShopContentType::RevenueBoostOffer);
  Define("gems");
  ShopOfferManager& manager = Begin();
  for (auto* id : {"day", "week", "gems"}) manager.TriggerOffer(id);
  EXPECT_EQ(StateOf("week"), NotOffered);
  manager.ActivateOffer("week");  // from the shop
  EXPECT_EQ(StateOf("day"), TimedOut);
  EXPECT_EQ(StateOf("gems"), Offered);

  Pass(90min);
  manager.TriggerOffer("day");
  Pass(60min);
  EXPECT_EQ(StateOf("day"), Offered) << "the timer of its first time is gone";
}

TEST_F(OfferRules, AnEventsOfferLastsAsLongAsItsTimerHasLeft) {
  Define("a").isEvent = true;
  Define("b").isEvent = true;
  ShopOfferManager& manager = Begin();
  Get<IPersistentTimelineEventManager>().RegisterPersistentEvent("weekend", 60h, "", "");
  Pass(18h);
  manager.TriggerOffer("a", "weekend");
  manager.TriggerOffer("b", "gone");
  EXPECT_NEAR(Offer("a").GetRemainingTime().count(), 42 * 3600, 1);
  Pass(2s);
  EXPECT_EQ(StateOf("b"), TimedOut);
}

TEST_F(OfferRules, MendsTheRecordsWhenAWorldLoads) {
  for (auto* id : {"lapsed", "spent", "paid", "claimed", "new"}) Define(id);
  Define("everywhere").isUniversal = true;
  Define("abroad").shopOfferWorldId = "ItalyWorld";
  Define("off").isDisabled = true;
  for (auto [id, saved] : {std::pair{"lapsed", Offered},
                           {"spent", ShopOfferState::IsActive},
                           {"paid", IsPurchased},
                           {"claimed", IsPurchased},
                           {"abroad", Offered},
                           {"off", Offered},
                           {"gone", IsPurchased}})
    state.persistentShopOfferData.Add({id, int(saved), {}, 0});
  for (auto* id : {"paid", "gone"}) universeState.pendingPurchasedItemsData.Add({id, "", id, true, "-1"});
  Begin();
  std::vector<std::string> records;
  for (auto& record : state.persistentShopOfferData)
    records.push_back(record.identifier + std::to_string(record.state));
  EXPECT_THAT(records, ElementsAre("lapsed30", "spent50", "paid35", "claimed50", "gone35", "new10"));
  EXPECT_EQ(universeState.persistentShopOfferData.Require("everywhere")->contentTypesInOffer.size(), 1u);
}

TEST_F(OfferRules, ComesAgainOnlyWhereItsDefinitionSaysSo) {
  struct Case {
    std::string id;
    ShopOfferState saved;
    bool whenRejected, whenOver, comes;
  };
  const Case cases[] = {{"a", NotOffered, false, false, true},
                        {"b", TimedOut, false, true, false},
                        {"c", TimedOut, true, false, true},
                        {"d", Over, true, false, false},
                        {"e", Over, false, true, true}};
  for (const Case& one : cases) {
    SingleShopOfferData& offer = Define(one.id);
    offer.offerTriggers.emplace_back().eventType = "LevelUpEvent";
    offer.reofferWhenRejected = one.whenRejected;
    offer.reofferWhenOver = one.whenOver;
    state.persistentShopOfferData.Add({one.id, int(one.saved), {}, 0});
  }
  Begin();
  container.signals().fire(LevelUpEvent{1, 2});
  for (const Case& one : cases) EXPECT_EQ(Offer(one.id).IsOffered(), one.comes) << one.id;
}

TEST(OfferTexts, PromiseNoMoreThanThereIs) {
  struct {
    ShopOfferElementData prices;
    int percent, factor;
  } const cases[] = {{{4.99f, 9.99f, "USD", true}, 50, 2},
                     {{5, 10, "USD", true}, 50, 2},
                     {{1.99f, 4.99f, "USD", true}, 60, 2},
                     {{4.99f, 9.99f, "USD", false}, 0, 0},
                     {{}, 0, 0}};
  for (auto& [prices, percent, factor] : cases) {
    EXPECT_EQ(prices.DiscountPercent(), percent) << prices.undiscountedPrice;
    EXPECT_EQ(prices.ValueFactor(), factor) << prices.undiscountedPrice;
  }
  EXPECT_EQ((ShopOfferElementData{4.99f, 9.99f, "USD"}.Cost(ShopOfferElementData::Price::Discounted)), "4.99-USD");
  for (auto [hours, text] : {std::pair{0.5f, "0.5Shop/FSP_hr"},
                             {12.04f, "12Shop/FSP_hrs"},
                             {24, "1Shop/FSP_dayAllCaps"},
                             {36, "1.5Shop/FSP_daysAllCaps"}}) {
    auto duration = ShopOfferSingleCurrencyItem::GetAmountText(hours);
    EXPECT_EQ(duration.number + duration.unitKey, text);
  }
}

}  // namespace
}  // namespace ladle::world
