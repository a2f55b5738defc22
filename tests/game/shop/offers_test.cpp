#include <fstream>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/assets/asset_folders.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/decoration/decoration_mode_ui_manager.hpp"
#include "game/economy/boosts/revenue_boost.hpp"
#include "game/shop/offers/shop_offer_accessors.hpp"
#include "game/shop/shop_items.hpp"
#include "game/universe/world_manager.hpp"
#include "game/world_core/interfaces/timeline.hpp"
#include "kernel/console.hpp"
#include "services/store/store.hpp"
#include "shopper.hpp"
#include "support/popups.hpp"

namespace ladle::world {
namespace {

using namespace std::chrono_literals;
using enum ShopOfferState;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

ShopOfferState StateOf(Shopper& game, const std::string& offer) {
  return game.Get<ShopOfferContextAccessor>().GetAccessor(offer)->OfferState();
}
/// And waits for its popup.
void Trigger(Shopper& game, const std::string& offer) {
  game.Do("console trigger-offer " + offer);
  game.Do("run 3");
}
void GoToItaly(Shopper& game) {
  game.Do("console switch-world ItalyWorld");
  game.Do("run 5");
  game.Tap("Body/Open");
  game.Do("run 3");
}
std::chrono::hours ManagersStay(Shopper& game) {
  for (auto& timer : game.Get<IPersistentEventSaver>().GetSavedTimers())
    if (timer.EventName == "OfflineManager")
      return std::chrono::round<std::chrono::hours>(timer.InvocationTime - timer.RequestTime);
  return 0h;
}

TEST(Offers, ComeAtTheirLevelOneAfterTheOtherAndAreBoughtByTouch) {
  Shopper game;
  game.Do(R"(fire LevelUpEvent {"PreviousLevel": 4, "CurrentLevel": 5})");
  EXPECT_EQ(StateOf(game, "Starter"), NotOffered);
  game.Do(R"(fire LevelUpEvent {"PreviousLevel": 5, "CurrentLevel": 8})");
  game.Do("run 3");
  EXPECT_FALSE(game.IsOpen("ShopOffer")) << "his rewards come first";
  for (int level = 0; level < 4 && game.IsOpen("LevelUpReward"); ++level) {
    game.Tap("Choices/Collect");
    game.Do("run 3");
  }
  const int gems = game.Has("HC"), tokens = game.Has("DT");
  EXPECT_EQ(game.Text("Card/Starter/Buy"), "USD 2.99");
  EXPECT_EQ(game.Text("Card/Starter/OldPrice"), "USD 5.99");
  EXPECT_EQ(game.Text("Card/Starter/Stamp/Times"), "2×");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Buy("Card/Starter");
  EXPECT_EQ(game.Has("HC"), gems);
  EXPECT_FALSE(game.Shows("Card/Starter/OldPrice"));
  game.Tap("Card/Starter/Claim");
  EXPECT_EQ(game.Has("HC"), gems + 300);
  EXPECT_EQ(game.Has("DT"), tokens + 30);
  EXPECT_EQ(StateOf(game, "Starter"), Over);

  game.Do("run 2");
  EXPECT_FALSE(game.IsOpen("ShopOffer")) << "he may play before the next";
  game.Do("run 42");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Buy("Card/NightShift");
  EXPECT_FALSE(game.Shows("ShopOffer/Panel/Close"));
  game.Tap("540 60");  // beside it, which claims too
  EXPECT_EQ(ManagersStay(game), 72h);
  EXPECT_EQ(StateOf(game, "NightShift"), IsActive);
  EXPECT_EQ(game.Signals("ShopOfferRealizedEvent").size(), 2u);
}

std::vector<std::string> ToldAdvertisers(const TemporaryFolder& data) {
  std::vector<std::string> payments;
  std::ifstream told(data.path() / "attribution.jsonl");
  for (std::string line; std::getline(told, line);)
    if (line.find("\"revenue\"") != std::string::npos) payments.push_back(line);
  return payments;
}

TEST(Offers, TellTheAdvertisersOnceOfTheMoneyForAManagerFromTheShop) {
  TemporaryFolder data;
  Shopper game({.data = data.path(), .tutorials = Tutorials::Off});
  game.GoTo("manager");
  game.Buy("Cards/NightShift");
  game.Do("run 2");
  EXPECT_EQ(StateOf(game, "NightShift"), IsActive);
  EXPECT_THAT(ToldAdvertisers(data), ElementsAre(HasSubstr(R"("revenue":5.99)")));
}

/// The usual case on phones, and that of a parent who approves hours later.
TEST(Offers, TellOfThePriceThatWasPaidWhereverTheyAreClaimed) {
  for (bool isClosedMeanwhile : {false, true}) {
    TemporaryFolder data;
    Shopper game({.data = data.path(), .tutorials = Tutorials::Off});
    Trigger(game, "Starter");
    if (!isClosedMeanwhile) game.Do(R"(store {"seconds": 20})");
    game.Buy("Card/Starter");
    isClosedMeanwhile ? game.Restart(26 * 3600) : GoToItaly(game);  // the discount ends after a day
    game.Signals("ShopPurchaseEvent");
    game.Do("run 60");
    for (const char* claim :
         {"OfflineIncome/Panel/Body/Buttons/Collect", "Card/Starter/Claim", "ShopPurchasedItems/Panel/Body/Claim"})
      if (game.Sees(claim)) game.Tap(claim), game.Do("run 3");
    EXPECT_EQ(game.Pending(), 0u);
    EXPECT_THAT(ToldAdvertisers(data), ElementsAre(HasSubstr(R"("revenue":2.99)")));
    const auto purchases = game.Signals("ShopPurchaseEvent");
    ASSERT_EQ(purchases.size(), 1u);
    EXPECT_THAT(toJson(purchases[0]),
                AllOf(HasSubstr("Starter"), HasSubstr("2.99"), HasSubstr("\"IsDiscounted\":true")));
  }
}

TEST(Offers, SellNoSecondManagerToWhoHasYetToClaimTheFirst) {
  Shopper game;
  Trigger(game, "NightShift");
  game.Buy("Card/NightShift");
  game.Do("away 18000");
  game.Do("run 3");
  EXPECT_FALSE(game.Shows("OfflineIncome/Panel/Body/Manager"));
  game.Tap("OfflineIncome/Panel/Body/Buttons/Collect");
  game.Do("run 2");
  game.Tap("Card/NightShift/Claim");
  EXPECT_EQ(ManagersStay(game), 72h);
}

TEST(Offers, CountDownOnTheDisplayAndWhileTheGameIsClosed) {
  Shopper game;
  Trigger(game, "NightShift");
  game.Tap("ShopOffer/Panel/Close");
  EXPECT_THAT(game.Text("NightShiftOffer"), AllOf(HasSubstr("23h 59m"), HasSubstr("-50%")));
  RestartUngreeted(game, 3600);
  game.Do("console trigger-offer Starter");

  RestartUngreeted(game, 23 * 3600 - 90);
  game.Do("run 43");
  EXPECT_TRUE(game.Sees("Card/NightShift/Buy")) << "he is reminded of the one that ends first";
  game.Tap("ShopOffer/Panel/Close");
  game.Do("run 50");
  EXPECT_FALSE(game.Shows("NightShiftOffer"));
  game.Tap("StarterOffer");
  EXPECT_THAT(game.Text("Card/Starter/Timer"), HasSubstr("59m"));

  RestartUngreeted(game, 3600);
  game.Do("run 3");
  EXPECT_EQ(StateOf(game, "Starter"), TimedOut);
  EXPECT_FALSE(game.Shows("StarterOffer") || game.IsOpen("ShopOffer"));
}

TEST(Offers, AreNotBroughtToMindOfWhoHasJustPaid) {
  for (const char* pack : {"gems-100", "Cards/Starter"}) {
    Shopper game;
    Trigger(game, "NightShift");
    game.Tap("ShopOffer/Panel/Close");
    RestartUngreeted(game, 3600);
    game.GoTo(pack == std::string("gems-100") ? "HC" : "");
    game.Buy(pack);
    game.Do("run 40");  // he takes his time
    game.Claim();
    game.Do("run 60");
    EXPECT_FALSE(game.IsOpen("ShopOffer")) << pack;
  }
}

TEST(Offers, LeaveTheDisplayForDecorationModeInAnyFrameOfTheirCountdown) {
  Shopper game;
  Trigger(game, "Starter");
  game.Tap("ShopOffer/Panel/Close");
  auto& decorationMode = game.Get<DecorationModeUIManager>();
  for (int frames = 25; frames < 35; ++frames) {  // it is counted down twice a second
    decorationMode.SetVisibility(true);
    game.Do("run 0.016");
    decorationMode.SetVisibility(false);
    game.Do("run " + std::to_string(frames / 60.0 - 0.001));
  }
  game.Do("run 2");
  EXPECT_TRUE(game.Sees("StarterOffer"));
}

TEST(Offers, ChangeNothingAndSaySoWhenTheStoreDoesNotApprove) {
  Shopper game;
  Trigger(game, "Starter");
  for (auto [trouble, told] :
       {std::pair{R"(store {"refuses": true})", "did not go through"}, std::pair{"network off", "cannot be reached"}}) {
    game.Do(trouble);
    game.Buy("Card/Starter");
    EXPECT_THAT(game.Text("Starter/Notice"), HasSubstr(told));
    EXPECT_EQ(game.Text("Card/Starter/Buy"), "USD 2.99");
  }
  EXPECT_EQ(StateOf(game, "Starter"), Offered);
  EXPECT_EQ(game.Pending(), 0u);
}

TEST(Offers, DoNotRepeatARefusalThatTheShopHasTold) {
  Shopper game;
  game.Do(R"(store {"refuses": true})");
  game.GoTo("");
  game.Buy("Cards/Starter");
  EXPECT_TRUE(game.Shows("Body/Notice"));
  game.Tap("Shop/Panel/Close");
  Trigger(game, "Starter");
  EXPECT_TRUE(game.Sees("Card/Starter/Buy"));
  EXPECT_FALSE(game.Shows("Starter/Notice"));
}

TEST(Offers, SaySoWhenTheStoreIsSilentAndLetNoBoostRunOutMeanwhile) {
  Shopper game;
  bool hasRunOut = false;
  game.Get<ITimeline>().AddEvent(5, false, [&] { hasRunOut = true; }, {TimerStopPurpose::BoostPopupOpen});
  Trigger(game, "Starter");
  game.Do(R"(store {"seconds": 32})");
  game.Buy("Card/Starter");
  EXPECT_FALSE(game.Shows("Starter/Notice"));
  game.Do("run 29");
  EXPECT_THAT(game.Text("Starter/Notice"), HasSubstr("not answered"));
  game.Do("run 2.5");
  EXPECT_FALSE(game.Shows("Starter/Notice"));
  EXPECT_FALSE(hasRunOut);
  game.Tap("Card/Starter/Claim");
  game.Do("run 6");
  EXPECT_TRUE(hasRunOut);
}

TEST(Offers, ReturnToWhoLeftBeforeTheStoreApproved) {
  Shopper game;
  const int gems = game.Has("HC");
  Trigger(game, "Starter");
  game.Do(R"(store {"seconds": 4})");
  game.Tap("Card/Starter/Buy");
  game.Tap("ShopOffer/Panel/Close");
  game.Do("run 5");
  EXPECT_TRUE(game.Sees("Card/Starter/Claim"));
  game.Do("open Truck");  // another screen takes its place
  EXPECT_EQ(game.Has("HC"), gems + 300);
}

TEST(Offers, LeaveTheShopAsItOpensAndScrolls) {
  Shopper game;
  game.GoTo("");
  game.Tap("Shop/Panel/Close");
  Trigger(game, "Starter");
  game.Do(R"(store {"seconds": 2})");
  game.Tap("Card/Starter/Buy");
  game.Tap("ShopOffer/Panel/Close");
  game.Do("open Truck");  // so that its popup has to wait
  game.Do("run 3");
  game.GoTo("HC");
  EXPECT_FALSE(game.Shows("Cards/Starter"));
}

TEST(Offers, AreSoldOnceHoweverOftenHeAsksWhileTheStoreThinks) {
  Shopper game;
  const int gems = game.Has("HC");
  Trigger(game, "Starter");
  auto buyAndComeBack = [&] {
    game.Tap("Card/Starter/Buy");
    game.Tap("ShopOffer/Panel/Close");
    game.Tap("StarterOffer");
    EXPECT_THAT(game.Text("Card/Starter/Buy"), Not(HasSubstr("USD")));
    game.Tap("Card/Starter/Buy");
  };
  game.Do(R"(store {"seconds": 5, "refuses": true})");
  buyAndComeBack();
  game.Do("run 2");
  EXPECT_THAT(game.Text("Starter/Notice"), HasSubstr("did not go through"));
  EXPECT_EQ(game.Text("Card/Starter/Buy"), "USD 2.99");

  game.Tap("Card/Starter/Buy");
  game.Tap("ShopOffer/Panel/Close");
  game.Do("run 5");
  game.Tap("StarterOffer");
  EXPECT_TRUE(game.Shows("Starter/Notice")) << "who has left hears of it when he is back";
  game.Tap("Starter/Notice");

  game.Do(R"(store {"seconds": 8, "refuses": false})");
  buyAndComeBack();
  game.GoTo("");
  game.Tap("Cards/Starter/Buy");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Do("run 10");
  EXPECT_EQ(game.Pending(), 1u);
  game.Claim();
  EXPECT_EQ(game.Has("HC"), gems + 300);
  EXPECT_EQ(game.Signals("ShopPurchaseEvent").size(), 1u);
}

TEST(Offers, FollowHimToTheWorldThatHeLeftForWhileTheStoreThought) {
  Shopper game;
  Trigger(game, "Starter");
  game.Do(R"(store {"seconds": 25})");
  game.Tap("Card/Starter/Buy");
  GoToItaly(game);
  const int gems = game.Has("HC");
  game.Tap("StarterOffer");
  game.Tap("Card/Starter/Buy");
  game.Do("run 27");
  game.Tap("Card/Starter/Claim");
  game.Do("run 4");
  EXPECT_EQ(game.Has("HC"), gems + 300);
  EXPECT_THAT(game.Get<Store>().unfinished(), IsEmpty());
  EXPECT_FALSE(game.IsOpen("ShopPurchasedItems"));
}

TEST(Offers, StayPaidForWhenTheyCannotBeGranted) {
  TemporaryFolder content;
  content.write("offers/Starter.json", R"({
    "identifier": "Starter", "undiscountedProductIdentifier": "starter", "discountedProductIdentifier": "starter-sale",
    "isUniversal": true, "offerDuration": 1, "isInstant": true, "bundleDescription": "starter",
    "popupPrefabAddress": "offers/bundle-popup", "buttonPrefabAddress": "offers/starter-button",
    "shopCartIconAddress": "drawings/hoards/mixed-6.png", "offerContents": []})");
  Shopper game({.content = {content.path()}, .tutorials = Tutorials::Off});
  Trigger(game, "Starter");
  game.Buy("Card/Starter");
  game.Tap("Card/Starter/Claim");
  game.Tap("ShopOffer/Panel/Close");
  EXPECT_FALSE(game.IsOpen("ShopOffer"));
  EXPECT_EQ(StateOf(game, "Starter"), IsPurchased);
  EXPECT_EQ(game.Pending(), 1u);
}

TEST(Offers, GiveWhatWasPaidForWhateverIsOnSaleNow) {
  enum class Case { IsGone, IsGoneAndBoughtWithAnOlderVersion, HasLess, IsReplaced };
  for (Case now : {Case::IsGone, Case::IsGoneAndBoughtWithAnOlderVersion, Case::HasLess, Case::IsReplaced}) {
    TemporaryFolder data, left, content;
    int gems = 0;
    {
      Shopper game({.data = data.path(), .tutorials = Tutorials::Off});
      Trigger(game, "Starter");
      gems = game.Has("HC");
      game.Buy("Card/Starter");
      universe::WorldManager& world = game.driver().world();
      if (now == Case::IsGoneAndBoughtWithAnOlderVersion)
        world.Data().UniverseStateData->pendingPurchasedItemsData[0].contents.clear();
      world.DataSaver().SaveDataToLocal().forget();
      game.Do("run 1");
      std::filesystem::copy(data.path(), left.path(), std::filesystem::copy_options::recursive);
    }
    const std::string onSale = now == Case::IsReplaced ? "Successor" : "Starter";
    if (now == Case::HasLess || now == Case::IsReplaced)
      content.write("offers/Starter.json",
                    R"({"undiscountedProductIdentifier": "starter", "isUniversal": true, "identifier": ")" + onSale +
                        R"(", "buttonPrefabAddress": "offers/starter-button",
                        "popupPrefabAddress": "offers/bundle-popup",
                        "offerContents": [{"currencyContent": {"identifier": "HC", "value": 1}}]})");
    else
      content.write("offers/ShopOffers.json",
                    R"({"enabledShopOffers": [{"triggerIdentifier": "Weekend", "shopOfferAddress": "Weekend"}]})");
    Shopper game({.data = left.path(), .content = {content.path()}, .tutorials = Tutorials::Off});
    game.Do("run 4");
    if (now == Case::HasLess) EXPECT_THAT(game.Text("Card/Starter/Contents/0"), HasSubstr("300"));
    game.Tap(now == Case::HasLess ? "Card/Starter/Claim" : "ShopPurchasedItems/Panel/Body/Claim");
    EXPECT_EQ(game.Has("HC"), gems + 300);
    EXPECT_EQ(game.Pending(), 0u);
    if (now == Case::IsReplaced) EXPECT_EQ(StateOf(game, onSale), NotOffered) << "nobody has bought that";
    game.Restart();
    game.Do("run 4");
    EXPECT_FALSE(game.IsOpen("ShopPurchasedItems"));
    EXPECT_EQ(game.Has("HC"), gems + 300);
  }
}

TEST(Offers, TellAGraphWhetherTheyAreOffered) {
  TemporaryFolder content;
  content.write("graphs/FG_Ask.json", R"({"flowGraph": {"steps": [
    {"node": "IfNode", "condition": {"node": "ShopOfferStateGetterNode", "eventData": "WeekendOfferEventDataA"},
     "True": [{"node": "PrintNode", "message": "graph: offered"}]}]}})");
  content.write("graph-triggers/test.json",
                R"({"graphTriggers": [{"eventType": "ShopOfferStateChangedEvent", "targetGraphs": ["FG_Ask"]}]})");
  Shopper game({.content = {content.path()}, .tutorials = Tutorials::Off});
  int told = 0;
  Subscription listening = console::listen([&](auto, std::string_view line) { told += line == "graph: offered"; });
  Trigger(game, "NightShift");
  EXPECT_EQ(told, 0);
  Trigger(game, "Weekend");
  EXPECT_EQ(told, 1);
}

TEST(Offers, GiveTheGoodsOnceWhereverTheGameIsKilled) {
  int gems = 0;
  auto prepare = [&](Shopper& game) {
    gems = game.Has("HC");
    Trigger(game, "Starter");
  };
  AfterEachKill(prepare, {"Card/Starter/Buy", "Card/Starter/Claim"}, [&](Shopper& game, bool isPaid) {
    if (game.IsOpen("ShopPurchasedItems")) game.Claim();
    if (game.Sees("Card/Starter/Claim")) game.Tap("Card/Starter/Claim");
    game.Do("run 3");
    EXPECT_EQ(game.Has("HC"), gems + (isPaid ? 300 : 0));
    EXPECT_EQ(StateOf(game, "Starter") == Over, isPaid);
    EXPECT_FALSE(game.IsOpen("ShopPurchasedItems"));
  });
}

TEST(Offers, HireTheManagerOnceWhereverTheGameIsKilled) {
  auto prepare = [](Shopper& game) { Trigger(game, "NightShift"); };
  AfterEachKill(prepare, {"Card/NightShift/Buy", "Card/NightShift/Claim"}, [](Shopper& game, bool isPaid) {
    if (game.Sees("Card/NightShift/Claim")) game.Tap("Card/NightShift/Claim");
    EXPECT_EQ(ManagersStay(game), isPaid ? 72h : 0h);
    EXPECT_EQ(StateOf(game, "NightShift") == IsActive, isPaid);
  });
}

TEST(Offers, AreInTheShopAtTheFullPriceAndLeaveItWhileActive) {
  Shopper game;
  const int gems = game.Has("HC");
  game.GoTo("");
  EXPECT_EQ(game.Text("Cards/Starter/Buy"), "USD 5.99");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Buy("Cards/Starter");
  game.Claim();
  EXPECT_EQ(game.Has("HC"), gems + 300);

  game.Tap("Right/Manager");
  game.Tap("Hire");
  game.Buy("Cards/NightShift");
  EXPECT_EQ(ManagersStay(game), 72h);
  EXPECT_FALSE(game.IsOpen("Shop"));
  game.Tap("ManagerClaimPopup/Panel/Body/Great");
  game.GoTo("manager");
  EXPECT_FALSE(game.Shows("Rows/Manager"));
}

TEST(Offers, HaveTheManagersButtonsOnlyWhereOneIsSold) {
  Shopper game;
  for (const char* world : {"USWorld", "PRWorld"}) {
    game.Do(std::string("console switch-world ") + world);
    game.Do("run 8");
    if (game.Sees("Body/Open")) game.Tap("Body/Open");
    const bool isSold = std::string(world) == "USWorld";
    EXPECT_EQ(game.Shows("Sides/Right/Manager"), isSold) << world;
    game.Do("open OfflineIncome");
    game.Do("run 1");
    EXPECT_EQ(game.Shows("OfflineIncome/Panel/Body/Manager"), isSold) << world;
    game.Tap("OfflineIncome/Panel/Body/Buttons/Collect");
  }
}

TEST(Offers, LoseTheirDiscountInTheShopOnceBought) {
  Shopper game;
  Trigger(game, "Starter");
  game.GoTo("");
  EXPECT_EQ(game.Text("Cards/Starter/Buy/Text"), "USD 2.99");
  game.Tap("Shop/Panel/Close");
  game.Tap("StarterOffer");
  game.Buy("Card/Starter");
  game.Tap("Card/Starter/Claim");
  game.GoTo("");
  EXPECT_EQ(game.Text("Cards/Starter/Buy"), "USD 5.99") << "as the store would charge";
}

TEST(Offers, BringDoubleRevenueInTheirOwnWorld) {
  Shopper game;
  Trigger(game, "DoubleDay");
  EXPECT_FALSE(game.IsOpen("ShopOffer"));
  GoToItaly(game);
  Trigger(game, "DoubleDay");
  game.GoTo("");
  EXPECT_TRUE(game.Shows("Cards/DoubleDay/Ribbon")) << "what is offered comes first";
  EXPECT_EQ(game.Text("Cards/DoubleDay/Buy/Text"), "USD 4.99");
  game.Buy("Cards/DoubleDay");
  game.Claim();
  EXPECT_EQ(std::chrono::round<std::chrono::hours>(game.Get<RevenueBoostAccessor>().RemainingTime()), 24h);
  EXPECT_TRUE(game.Sees("Revenue/Bought"));

  game.Do("console switch-world USWorld");
  game.Do("run 5");
  game.Get<IUICanvasManager>().CloseAllCanvases(true);
  game.Do("run 1");
  game.Tap("Revenue/Double");
  EXPECT_TRUE(game.IsOpen("PurchasedRevenuePopup")) << "no advertisement is offered that would add nothing";
}

TEST(Offers, AreClaimedWhereHeIsAndOverWhereHeBoughtThem) {
  Shopper game;
  GoToItaly(game);
  Trigger(game, "DoubleDay");
  game.GoTo("");
  game.Do(R"(store {"seconds": 12})");
  game.Tap("Cards/DoubleDay/Buy");
  game.Do("console switch-world USWorld");
  const int gems = game.Has("HC");
  game.Do("run 16");
  game.Claim();
  EXPECT_EQ(game.Has("HC"), gems + 300);
  game.Do("console switch-world ItalyWorld");
  game.Do("run 5");
  EXPECT_EQ(StateOf(game, "DoubleDay"), Over);
}

TEST(Offers, GiveAllButAManagerInAnyRestaurant) {
  Shopper game;
  GoToItaly(game);
  game.Do("console switch-world USWorld");
  game.Do("run 5");
  OfferContentData manager;
  manager.contentType = ShopContentType::ManagerOffer;
  manager.managerOfferContent.totalExistTime = 72;
  game.Get<HCShopContextAccessor>().AddPendingPurchasedItem({"double-day",
                                                             "receipt",
                                                             "DoubleDay",
                                                             true,
                                                             "-1",
                                                             {OfferContentData(CurrencyValue("HC", 300)), manager},
                                                             24,
                                                             "ItalyWorld"});
  const int gems = game.Has("HC");
  game.Restart();
  game.Do("run 4");
  game.Claim();
  EXPECT_FALSE(game.IsOpen("ShopPurchasedItems")) << "it has worked, and need not be tried again";
  EXPECT_EQ(game.Has("HC"), gems + 300);
  EXPECT_EQ(ManagersStay(game), 0h);
  EXPECT_EQ(game.Pending(), 1u);

  game.Do("console switch-world ItalyWorld");
  game.Do("run 8");
  while (game.Sees("Claim")) game.Tap("Claim");
  EXPECT_EQ(ManagersStay(game), 72h);
  EXPECT_EQ(game.Has("HC"), gems + 300);
  EXPECT_EQ(game.Pending(), 0u);
}

TEST(Offers, WaitForTheirArtAndNeedNoNetworkOnceItIsThere) {
  Shopper game({.cloud = packedFolder() / "cloud", .tutorials = Tutorials::Off, .atStart = {"network off"}});
  Trigger(game, "Starter");
  EXPECT_FALSE(game.Shows("StarterOffer") || game.IsOpen("ShopOffer"));
  game.Do("open ShopOffer");
  game.Do("run 1");
  EXPECT_FALSE(game.IsOpen("ShopOffer"));
  EXPECT_EQ(game.Signals("NoInternetPromptRequiredEvent").size(), 1u) << "it goes, and says why";
  game.GoTo("");
  EXPECT_THAT(game.Text("Bundles/Message"), HasSubstr("Connect to internet"));
  game.Do("network wifi");
  game.Do("run 5");
  EXPECT_TRUE(game.Sees("Cards/Starter/Buy"));
  game.Restart();
  game.Do("run 3");
  EXPECT_TRUE(game.Sees("StarterOffer"));
}

}  // namespace
}  // namespace ladle::world
