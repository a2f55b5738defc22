#include <set>

#include <gmock/gmock.h>

#include "app/driver/keys.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "game/boosts/offers/boost_offer_generator.hpp"
#include "game/boosts/offers/boost_offer_types.hpp"
#include "game/boosts/offers/offer_request_prompter.hpp"
#include "game/boosts/offers/state_delayers.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/boosts/revenue_boost.hpp"
#include "game/economy/service/customer_spawn_loop_system.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/signals.hpp"
#include "support/bought_restaurant.hpp"
#include "support/popups.hpp"

namespace ladle::world {
namespace {

using namespace testing;
using namespace std::chrono_literals;
using enum BoostStateEnum;
using enum BoostId;

struct OfferScreens : Test, RunningGame {
  OfferScreens() : RunningGame({.tutorials = Tutorials::Off}) {}
  /// From now on only the test makes offers.
  void Quiet() { Get<BoostOfferGeneratorSystem>().Dispose(); }
  void Offer(const std::string& kind) {
    Do("console offer-boost " + kind);
    const BoostId id = BoostOfferTypes::GetBoostEnumForBoostString(kind + "Boost");
    for (int second = 0; second < 12 && !Get<OfferOfferedStateDelayerSystem>().IsStanding(id); ++second) Do("run 1");
    Do("run 0.5");
  }
  void Give(const std::string& currency, int amount) {
    EconomyAccessor& purse = Get<EconomyContextAccessor>().Get(currency);
    purse.RemoveCurrency(purse.CurrentAmount());
    purse.AddCurrency(amount);
  }
  void Watch() {
    Tap("Buttons/Video");
    Do("run 8");
    Tap("advertisement/Top/Close");
  }
  void BuyAll() {
    BuyEverything(driver().world());
    RestartUngreeted(*this, 0);
  }
  std::vector<ProductAccessor*> OnSale() {
    std::vector<ProductAccessor*> found;
    Get<ProductContextAccessor>().ForAllProductAccessors([&](ProductAccessor& product) {
      if (product.IsBoosted()) found.push_back(&product);
    });
    return found;
  }
  Object& Find(const std::string& key) { return theOneMeantBy(key, shownObjects(driver().host()), "to see"); }
  bool IsOver(BoostId id) { return Get<IBoostStarter>().IsOfferEnded(int(id)); }
};

TEST_F(OfferScreens, TheFirstOfferComesByItselfAndWaitsBehindItsPopup) {
  Do("run 25");
  Tap("CookOffer");
  Do("run 35");
  Tap("Offer/Panel/Close");
  EXPECT_TRUE(Sees("CookOffer"));
  Do("run 34");
  EXPECT_FALSE(Sees("CookOffer"));
  EXPECT_TRUE(IsOver(CookBoost));
}

TEST_F(OfferScreens, ARingTellsTheTimeOfItsOfferWhateverThePlayerLooksAt) {
  Offer("Cook");
  Tap("CookOffer");
  Do("run 20");  // it stands still
  Tap("Offer/Panel/Close");
  Tap("Menu");
  Do("run 15");
  Tap("Close");
  EXPECT_NEAR(Find("CookOffer/Ring").get<Gauge>()->share(), 11 / 30.0, 0.06);
}

TEST_F(OfferScreens, ABoostIsPaidOnceWithATicketOrGemsOrAnAdvertisement) {
  Give("BT", 1);
  Give("HC", 25);
  Offer("Cook");
  Tap("CookOffer");
  EXPECT_FALSE(Sees("Buttons/Gems"));
  Do("tap Buttons/Ticket");
  Do("run 0.5");
  EXPECT_THAT(Text("Left/CookBoost"), HasSubstr("1m 29s"));
  Do("run 0.5");

  Offer("Cutter");
  Tap("CutterOffer");
  for (int i = 0; i < 2; ++i) Find("Buttons/Gems").get<Button>()->click();
  Do("run 1");

  Offer("Jukebox");
  Tap("JukeboxOffer");
  Watch();
  EXPECT_TRUE(Shows("Left/CutterBoost") && Shows("Left/JukeboxBoost"));
  EXPECT_EQ(Balance("BT"), 0);
  EXPECT_EQ(Balance("HC"), 15);
  std::vector<std::string> costs;
  for (auto& event : Signals("BoostStateChangeAnalyticsEvent")) costs.emplace_back(event["Cost"].text());
  EXPECT_THAT(costs, ElementsAre("1-BT", "10e0-HC", "1-AD"));

  Quiet();
  Do("run 90");
  EXPECT_TRUE(IsOver(CookBoost) && IsOver(CutterBoost) && IsOver(JukeboxBoost));
}

TEST_F(OfferScreens, NothingIsGivenForTooFewGemsOrAnAdvertisementThatFails) {
  Give("BT", 0);
  Give("HC", 9);
  Offer("Cook");
  Tap("CookOffer");
  Do(R"(ads {"failsToShow": true})");
  Tap("Buttons/Video");
  Tap("Buttons/Gems");
  EXPECT_EQ(Balance("HC"), 9);
  EXPECT_TRUE(Get<IUICanvasManager>().IsCanvasOpen("Shop"));
  EXPECT_TRUE(Get<OfferOfferedStateDelayerSystem>().IsStanding(CookBoost));
  TakeFaults();
}

TEST_F(OfferScreens, TheTelephoneOffersADeliveryWhichIsCookedAndPaid) {
  Quiet();
  Get<CustomerSpawnLoopSystem>().SetSpawnerState(false);
  Do("run 120");  // the first guests have paid
  Give("BT", 1);
  Offer("Delivery");
  Tap("Phone/Offer/Pulse/Sign/Touch");
  EXPECT_THAT(TakeFaults(), IsEmpty());
  zeph::BigNum promised = Balance("SC") + std::stof(Text("Stage/Purse"));
  Tap("Buttons/Ticket");
  EXPECT_TRUE(Shows("Left/DeliveryBoost"));
  for (int i = 0; i < 40 && !IsOver(DeliveryBoost); ++i) Do("run 10");
  EXPECT_TRUE(IsOver(DeliveryBoost));
  EXPECT_NEAR(Balance("SC").ToFloat(), promised.ToFloat(), 1);
}

TEST_F(OfferScreens, TheSupplierBringsWhatHePromised) {
  for (auto& product : BuyEverything(driver().world()).persistentProductData) product.ownedAmount = 0;
  RestartUngreeted(*this, 0);
  Offer("Stock");
  Tap("Sides/Offers/StockOffer");
  std::string promised = Text("Heap/Purse");
  Tap("Buttons/Ticket");
  int brought = 0;
  for (int frame = 0; frame < 20 * 60 && brought == 0; ++frame) {  // until the truckman is there
    Do("run 0.016");
    Get<ProductContextAccessor>().ForAllProductAccessors(
        [&](ProductAccessor& product) { brought += product.GetBoostedProductAmount(); });
  }
  EXPECT_EQ("+" + std::to_string(brought), promised);
}

TEST_F(OfferScreens, TheProductOnTopOfTheWheelIsOnSaleUntilTheEnd) {
  BuyAll();
  Quiet();
  Give("BT", 2);
  Offer("ProductSale");
  Tap("SaleOffer");
  Tap("Buttons/Ticket");
  EXPECT_FALSE(Sees("Offer/Panel/Close"));
  Do("run 4");
  ASSERT_THAT(OnSale(), SizeIs(1));
  auto icons = Find("Stand/Wheel").getAllBelow<ImageView>();
  auto* top = *std::ranges::max_element(icons, {}, [](auto* icon) { return icon->object().position().y; });
  EXPECT_EQ(top->icon(), OnSale()[0]->IconAddress());
  Tap("Sale/Upgrade");
  EXPECT_TRUE(Get<IUICanvasManager>().IsCanvasOpen("ProductLine"));
  Do("run 61");
  EXPECT_THAT(OnSale(), IsEmpty());

  Get<IUICanvasManager>().CloseCanvas("ProductLine");
  Offer("ProductSale");
  Tap("SaleOffer");
  Tap("Buttons/Ticket");
  Get<IUICanvasManager>().CloseCanvas("Offer");
  Do("run 1");
  EXPECT_THAT(OnSale(), SizeIs(1)) << "what was paid for is not lost with the popup";
  EXPECT_TRUE(Shows("Left/ProductSaleBoost"));
}

TEST_F(OfferScreens, TheGourmetsDishIsChosenBeforeAnythingIsPaid) {
  Give("BT", 2);
  auto& recipes = Get<RecipeContextAccessor>();
  std::vector<std::string> accepted;
  auto listening = Get<SignalBus>().on<GourmetOfferAcceptedEvent>(
      [&](const GourmetOfferAcceptedEvent& event) { accepted = event.FoodId; });
  for (bool isFirstReady : {true, false}) {
    Offer("Gourmet");
    Get<SignalBus>().fire(
        GourmetOfferedEvent{{}, {&recipes.Get("pizza"), &recipes.Get("salad")}, {isFirstReady, true}});
    Do("run 0.5");
    EXPECT_THAT(Text("Toasts/gourmet/Text"), HasSubstr("VIP table"));
    Get<OfferRequestPrompter>().PromptOffer(GourmetBoost, GourmetBoostData(), "World");
    Do("run 1");
    if (isFirstReady) {
      Find("Buttons/Ticket").get<Button>()->click();
      EXPECT_EQ(Balance("BT"), 2);
      for (auto* dish : {"Gourmet/Second", "Gourmet/First", "Gourmet/First"}) Tap(dish);
    }
    EXPECT_THAT(TakeFaults(), IsEmpty());
    Tap("Buttons/Ticket");
    EXPECT_THAT(accepted, ElementsAre(isFirstReady ? "pizza" : "salad"));
    EXPECT_FALSE(Shows("Toasts/gourmet"));
    Get<OfferActiveStateDelayerSystem>().End(GourmetBoost);
    Do("run 1");
  }
}

TEST_F(OfferScreens, TheGourmetSellsNothingForADishThatHasReachedItsLastLevel) {
  Give("BT", 2);
  auto& recipes = Get<RecipeContextAccessor>();
  auto setLevel = [&](const std::string& recipe, int level) {
    driver().world().Data().StateData->persistentRecipeData.Require(recipe)->currentLevelState = level;
  };
  std::vector<std::string> accepted;
  auto listening = Get<SignalBus>().on<GourmetOfferAcceptedEvent>(
      [&](const GourmetOfferAcceptedEvent& event) { accepted = event.FoodId; });
  Offer("Gourmet");
  Get<SignalBus>().fire(GourmetOfferedEvent{{}, {&recipes.Get("pizza"), &recipes.Get("salad")}, {true, true}});
  for (auto* recipe : {"pizza", "salad"}) setLevel(recipe, recipes.Get(recipe).LevelStateCount());
  auto open = [this] {
    Get<OfferRequestPrompter>().PromptOffer(GourmetBoost, GourmetBoostData(), "World");
    Do("run 1");
  };
  open();
  Find("Buttons/Ticket").get<Button>()->click();
  EXPECT_EQ(Balance("BT"), 2);
  Get<IUICanvasManager>().CloseAllCanvases(true);
  Do("run 1");
  setLevel("salad", 1);
  open();
  Tap("Buttons/Ticket");
  EXPECT_THAT(accepted, ElementsAre("salad"));
}

TEST_F(OfferScreens, EachAdvertisementAddsDoubleRevenueAndThePopupStays) {
  Tap("Revenue/Double");
  EXPECT_FALSE(Sees("Buttons/Gems") || Shows("About/Time"));
  Watch();
  Do("run 2");
  Watch();
  EXPECT_THAT(Text("About/Time"), StartsWith("00:19:"));
  Tap("RevenueOffer/Panel/Close");
  EXPECT_THAT(Text("Revenue/Double"), HasSubstr("19m"));
}

TEST_F(OfferScreens, AnAdvertisementPromisesNoMoreDoubleRevenueThanThereIsRoomFor) {
  Do("console double-revenue 115");
  Tap("Revenue/Double");
  EXPECT_EQ(Text("Buttons/Video"), "+5 minutes");
  Watch();
  Do("run 3");
  EXPECT_THAT(Text("About/Time"), StartsWith("01:59:"));
  Find("Buttons/Video").get<Button>()->click();
  Do("run 1");
  EXPECT_FALSE(Sees("advertisement/Top/Close"));
  Do("run 180");
  EXPECT_EQ(Text("Buttons/Video"), "+3 minutes");
  Watch();
}

TEST_F(OfferScreens, EveryBoostOfTheContentComesAndReturnsToRest) {
  BuyEverything(driver().world()).persistentVIPBoostData.isUnlocked = true;
  Restart();
  std::set<BoostId> ran;
  Subscriptions listening;
  for (int number = 0; number < BoostCount; ++number) {
    auto play = [&, id = BoostId(number)](BoostStateEnum state, auto&) {
      if (state == BoostOffered) Get<OfferOfferedStateDelayerSystem>().AcceptBoost(id);
      if (state == BoostEnded) ran.insert(id);
    };
    listening += ListenToBoost(Get<IBoostRegistrator>(), BoostId(number), {BoostOffered, BoostEnded}, {play});
  }
  for (int minute = 0; minute < 30 && ran.size() < BoostCount; ++minute) Do("run 60");
  EXPECT_THAT(ran, SizeIs(BoostCount));
}

}  // namespace
}  // namespace ladle::world
