#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_file_name.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/shop/shop_items.hpp"
#include "game/shop/store_purchase_system.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"
#include "game/world_core/interfaces/timeline.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "services/store/store.hpp"
#include "shopper.hpp"
#include "support/refused_file.hpp"

namespace ladle::world {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;
using testing::IsEmpty;

TEST(Shop, SellsAPackOfEachCurrencyAndGrantsItAtTheClaim) {
  Shopper game;
  struct Pack {
    std::string currency, name, price;
    int amount;
  };
  for (const Pack& pack : {Pack{"HC", "gems-15000", "USD 99.99", 15000}, Pack{"BT", "tickets-65", "USD 4.99", 65},
                           Pack{"DT", "tokens-20", "USD 0.99", 20}}) {
    const int before = game.Has(pack.currency);
    game.GoTo(pack.currency);
    EXPECT_EQ(game.Text(pack.name + "/Buy"), pack.price);
    EXPECT_THAT(game.TakeFaults(), IsEmpty());
    game.Buy(pack.name);
    EXPECT_EQ(game.Has(pack.currency), before);
    EXPECT_THAT(game.TakeFaults(), IsEmpty());
    game.Claim();
    EXPECT_EQ(game.Has(pack.currency), before + pack.amount);
  }
  EXPECT_EQ(game.Pending(), 0u);
  EXPECT_EQ(game.Signals("ShopPurchaseEvent").size(), 3u);
  EXPECT_TRUE(game.Get<const PersistentUniverseStateData>().isUserPayer);
}

TEST(Shop, ChangesNothingAndSaysSoWhenTheStoreDoesNotApprove) {
  Shopper game;
  const int gems = game.Has("HC");
  game.Tap("InGame/Top/Counters/Gems/Plus");
  for (auto [trouble, told] :
       {std::pair{R"(store {"refuses": true})", "did not go through"}, std::pair{"network off", "cannot be reached"}}) {
    game.Do(trouble);
    game.Buy("gems-100");
    EXPECT_THAT(game.Text("Body/Notice"), HasSubstr(told));
    EXPECT_THAT(game.TakeFaults(), IsEmpty());
    game.Tap("Body/Notice");
  }
  game.Restart();
  game.Do("run 4");
  EXPECT_FALSE(game.IsOpen("ShopPurchasedItems") || game.Get<const PersistentUniverseStateData>().isUserPayer);
  EXPECT_EQ(game.Has("HC"), gems);
}

TEST(Shop, HandsOutWhatASlowStoreApprovesAfterThePlayerHasLeft) {
  Shopper game;
  const int gems = game.Has("HC");
  game.Do(R"(store {"seconds": 6})");
  game.GoTo("HC");
  game.Buy("gems-100");
  EXPECT_FALSE(game.Sees("gems-100/Buy"));
  game.Tap("Shop/Panel/Close");
  game.Do("run 5");
  EXPECT_TRUE(game.IsOpen("ShopPurchasedItems"));
  game.Do("open Truck");  // another screen takes its place
  EXPECT_EQ(game.Has("HC"), gems + 100);
  EXPECT_EQ(game.Pending(), 0u);
}

TEST(Shop, HandsOutElsewhereEachOrderThatIsApprovedWhateverElseIsOrdered) {
  Shopper game;
  game.GoTo("HC");  // until the prices are there
  game.Tap("Shop/Panel/Close");
  const int tickets = game.Has("BT"), tokens = game.Has("DT");
  auto order = [&game](const std::string& pack, const std::string& seconds) {
    game.Do("store {\"seconds\": " + seconds + "}");
    game.Get<StorePurchaseSystem>().Buy(pack, {pack, "", "", false, "-1"}).forget();
  };
  order("tickets-65", "15");
  order("tokens-20", "16");
  order("gems-100", "9000");
  game.Do("console switch-world PRWorld");
  game.Do("run 6");
  game.Tap("WorldIntro/Panel/Body/Open");
  const Store& store = game.Get<Store>();
  for (int tenths = 0; tenths < 200 && store.unanswered().size() > 1; ++tenths) game.Do("run 0.1");
  order("gems-550", "9000");
  game.Do("run 5");
  game.Claim();
  game.Do("run 5");
  if (game.Pending() > 0) game.Claim();
  EXPECT_EQ(game.Has("BT"), tickets + 65);
  EXPECT_EQ(game.Has("DT"), tokens + 20);
}

TEST(Shop, KnowsElsewhereWhatIsPaidForBeforeItCanHandItOut) {
  Shopper game;
  game.GoTo("HC");  // until the prices are there
  game.Tap("Shop/Panel/Close");
  for (const std::string pack : {"tickets-65", "tokens-20"}) {
    game.Do(pack == "tokens-20" ? R"(store {"seconds": 30})" : R"(store {"seconds": 20})");
    game.Get<StorePurchaseSystem>().Buy(pack, {pack, "", "", false, "-1"}).forget();
  }
  game.Do("console switch-world PRWorld");
  game.Do("run 6");
  game.Tap("WorldIntro/Panel/Body/Open");
  game.Do("run 2");
  game.Tap("Footer/Buttons/Menu");
  game.Do("run 30");
  EXPECT_EQ(game.Pending(), 2u) << "or the second would be sold again";
}

TEST(Shop, LetsATutorialSpeakBeforeItShowsWhatASlowStoreApproves) {
  Shopper game;
  const int gems = game.Has("HC");
  game.Do(R"(store {"seconds": 26})");
  game.GoTo("HC");
  game.Tap("gems-100/Buy");
  game.Tap("Shop/Panel/Close");
  game.Do("console start-tutorial T_Map");
  game.Do("run 26");
  EXPECT_EQ(game.Pending(), 1u);
  EXPECT_FALSE(game.IsOpen("ShopPurchasedItems"));
  game.Tap("Buttons/Worlds");
  game.Do("run 8");
  game.Tap("ItalyWorld/Stage/Icon/Button");
  game.Tap("Worlds/Content/Close");
  game.Do("run 2");
  game.Claim();
  EXPECT_EQ(game.Has("HC"), gems + 100);
}

TEST(Shop, StillWaitsForASlowStoreWhenThePlayerIsBackAndTellsHimOfARefusalThatHeMissed) {
  Shopper game;
  game.Do(R"(store {"seconds": 8, "refuses": true})");
  game.GoTo("HC");
  game.Buy("gems-100");
  game.Tap("Shop/Panel/Close");
  game.GoTo("HC");
  EXPECT_FALSE(game.Sees("gems-100/Buy"));
  game.Tap("Shop/Panel/Close");
  game.Do("run 20");
  game.GoTo("HC");
  EXPECT_THAT(game.Text("Body/Notice"), HasSubstr("did not go through"));
  game.Tap("Shop/Panel/Close");
  game.GoTo("HC");
  EXPECT_FALSE(game.Shows("Body/Notice"));
}

TEST(Shop, UncoversItsListWhenTheStoreIsSilentAndGrantsALateApprovalOnce) {
  Shopper game;
  const int gems = game.Has("HC");
  game.Do(R"(store {"seconds": 42})");
  game.GoTo("HC");
  game.Buy("gems-100");
  game.Do("run 30");
  EXPECT_THAT(game.Text("Body/Notice"), HasSubstr("not answered"));
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap("Body/Notice");
  game.Buy("gems-100");
  EXPECT_TRUE(game.Shows("Body/Notice"));
  EXPECT_EQ(game.Get<Store>().unanswered().size(), 1u);
  game.Do("run 12");
  game.Claim();
  EXPECT_EQ(game.Has("HC"), gems + 100);
  EXPECT_EQ(game.Pending(), 0u);
}

TEST(Shop, ShowsWhatWasFreeOnlyWhenTheStoreHasAnswered) {
  Shopper game;
  game.Do(R"(store {"seconds": 5, "refuses": true})");
  game.GoTo("HC");
  game.Tap("HC/Free/1/Take");
  game.Buy("gems-100");
  game.Tap("Shop/Panel/Close");
  game.Do("run 1");
  EXPECT_FALSE(game.IsOpen("ShopPurchasedItems"));
  game.Do("run 4");
  EXPECT_TRUE(game.IsOpen("ShopPurchasedItems"));
}

TEST(Shop, KeepsTheReceiptOfWhatIsClaimedUntilTheDiskHasTheGoods) {
  TemporaryFolder data, unsaved, unfinished;
  auto copyTo = [&](const TemporaryFolder& to) { fs::copy(data.path(), to.path(), fs::copy_options::recursive); };
  int gems = 0;
  {
    Shopper game({.data = data.path(), .tutorials = Tutorials::Off});
    gems = game.Has("HC");
    game.Do(R"(documents {"isSilent": true})");
    const auto user = game.Get<const universe::IWorldManager>().UserIdentifier();
    std::optional<RefusedFile> refused(game.Get<DataFileName>().GenerateSavePaths(user, "Universe").dummy);
    auto& purchases = game.Get<StorePurchaseSystem>();
    purchases.Buy("gems-100", {"gems-100", "", "", false, "-1"}).forget();
    game.Do("run 1");
    ASSERT_TRUE(purchases.Claim("gems-100"));
    game.Do("run 1");
    refused.reset();
    copyTo(unsaved);
    game.Get<IDataSaveSystem>().ForceSaveData(false, true).forget();
    game.Do("run 0.5");
    copyTo(unfinished);
    game.TakeFaults();
  }
  for (const TemporaryFolder* left : {&unsaved, &unfinished}) {
    Shopper game({.data = left->path(), .tutorials = Tutorials::Off});
    game.Do("run 3");
    EXPECT_EQ(game.IsOpen("ShopPurchasedItems"), left == &unsaved);
    if (left == &unsaved) game.Claim();
    EXPECT_EQ(game.Has("HC"), gems + 100);
    EXPECT_EQ(game.Pending(), 0u);
  }
}

TEST(Shop, KeepsTheReceiptUntilTheCloudKnowsOfThePurchase) {
  Shopper game;
  game.GoTo("HC");
  game.Do(R"(documents {"isSilent": true})");
  game.Buy("gems-100");
  game.Claim();
  game.Do("run 10");
  EXPECT_EQ(game.Get<Store>().unfinished().size(), 1u);
  game.Do(R"(documents {"isSilent": false})");
  game.Do("run 60");
  EXPECT_THAT(game.Get<Store>().unfinished(), IsEmpty());
}

TEST(Shop, HasWhatAVideoPaidForOnTheDiskAtOnce) {
  TemporaryFolder data, left;
  int gems = 0;
  {
    Shopper game({.data = data.path(), .tutorials = Tutorials::Off});
    game.GoTo("HC");
    game.Tap("HC/Free/1/Take");
    game.Do("run 10");
    game.WatchFor("HC/Free/2");
    gems = game.Has("HC");
    fs::copy(data.path(), left.path(), fs::copy_options::recursive);
  }
  Shopper game({.data = left.path(), .tutorials = Tutorials::Off});
  EXPECT_EQ(game.Has("HC"), gems);
}

TEST(Shop, GivesTheGoodsOnceWhereverTheGameIsKilled) {
  int gems = 0;
  auto prepare = [&](Shopper& game) {
    gems = game.Has("HC");
    game.GoTo("HC");
  };
  AfterEachKill(prepare, {"gems-550/Buy", "ShopPurchasedItems/Panel/Body/Claim"}, [&](Shopper& game, bool isPaid) {
    if (game.IsOpen("ShopPurchasedItems")) game.Claim();
    EXPECT_EQ(game.Has("HC"), gems + (isPaid ? 550 : 0));
  });
}

TEST(Shop, ShowsOnePendingPurchaseAtTheStartGrantsTheOthersAndKeepsWhatItDoesNotKnow) {
  Shopper game;
  const int gems = game.Has("HC");
  for (std::string product : {"gone", "gems-100", "gems-550", "gems-100"})
    game.Get<HCShopContextAccessor>().AddPendingPurchasedItem({product, "", "", false, "-1"});
  game.Restart();
  game.Do("run 4");
  EXPECT_EQ(game.Has("HC"), gems + 650);
  game.Tap("ShopPurchasedItems/Panel/Close");
  EXPECT_EQ(game.Has("HC"), gems + 750);
  EXPECT_EQ(game.Pending(), 1u);
}

TEST(Shop, GivesTheDaysTrackStepByStepAndShowsTheSumWhenItCloses) {
  Shopper game({.now = std::chrono::sys_days(std::chrono::January / 5 / 2026) + std::chrono::minutes(24 * 60 - 2),
                .tutorials = Tutorials::Off});
  const int gems = game.Has("HC");
  game.GoTo("HC");
  EXPECT_FALSE(game.Sees("HC/Free/2/Ad/Watch"));
  game.Tap("HC/Free/1/Take");
  game.WatchFor("HC/Free/2");
  game.WatchFor("HC/Free/3");
  game.Tap("Shop/Panel/Close");
  EXPECT_THAT(game.Text("Body/Items/0"), HasSubstr("10"));
  game.Claim();
  EXPECT_EQ(game.Has("HC"), gems + 10);

  game.Restart();
  game.GoTo("HC");
  EXPECT_THAT(game.Text("HC/Next"), HasSubstr("Free again in 00:01:"));
  game.Do("put-away 120");
  game.Do("run 1");
  EXPECT_TRUE(game.Sees("HC/Free/1/Take"));
  EXPECT_FALSE(game.Shows("HC/Next"));
}

TEST(Shop, SellsCoinsForAnAdvertisementOrGemsAndLeadsThePoorToTheGems) {
  Shopper game;
  const int gems = game.Has("HC"), coins = game.Has("SC");
  game.Tap("InGame/Top/Counters/Coins/Plus");
  EXPECT_THAT(game.Text("SC/Packs/1/Hours"), HasSubstr(" 1h of sales"));
  game.WatchFor("SC/Packs/1");
  const int pack = game.Has("SC") - coins;
  EXPECT_GT(pack, 0);
  game.Tap("SC/Packs/1/Buy");
  EXPECT_FALSE(game.IsOpen("Shop"));
  game.Claim();
  EXPECT_EQ(game.Has("HC"), gems - 20);
  EXPECT_NEAR(game.Has("SC"), coins + 2 * pack, pack / 4);  // guests pay meanwhile

  game.GoTo("SC");
  game.Tap("SC/Packs/3/Buy");
  EXPECT_EQ(game.Has("HC"), gems - 20);
  EXPECT_TRUE(game.Sees("gems-15000/Buy"));
  EXPECT_FALSE(game.Sees("SC/Packs/3/Buy"));
}

TEST(Shop, ScrollsUnderAFingerBesideItsCardsAndItsOwnPlusLeadsBack) {
  Shopper game;
  game.Tap("Shop");
  game.Do("drag 8 200 8 1500 0.3");
  game.Do("run 2");
  EXPECT_TRUE(game.Sees("tokens-520/Buy"));
  game.Tap("Shop/Panel/Counters/Coins/Plus");
  EXPECT_TRUE(game.Sees("SC/Packs/2/Buy"));
  EXPECT_EQ(game.Signals("ShopUIOpenedEvent").size(), 1u);
}

TEST(Shop, ShowsTheGemsToWhoLacksThemElsewhere) {
  Shopper game;
  game.Do("console add-gem -" + std::to_string(game.Has("HC")));
  game.Do("console add-gold -" + std::to_string(game.Has("SC")));
  game.Do("open Unlock");
  game.Do("run 1");
  game.Tap("Body/Unlock");
  game.Tap("Dialog/Pay");
  EXPECT_TRUE(game.Sees("gems-15000/Buy"));
  EXPECT_FALSE(game.Sees("SC/Packs/2/Buy") || game.IsOpen("Unlock"));
}

TEST(Shop, HoldsTheTimelineOnceHoweverOftenItIsOpenedAndClosed) {
  Shopper game;
  auto& canvases = game.Get<IUICanvasManager>();
  auto& timeline = game.Get<ITimeline>();
  bool hasRun = false;
  timeline.AddEvent(0.5f, false, [&] { hasRun = true; }, {TimerStopPurpose::BoostPopupOpen});
  timeline.StopTimeline(TimerStopPurpose::BoostPopupOpen);
  for (int i = 0; i < 2; ++i) canvases.RequestCanvas("Shop", ShopUIData{"Footer"}, CanvasOpenType::Additive);
  for (int i = 0; i < 3; ++i) canvases.CloseCanvas("Shop");
  game.Do("run 1");
  EXPECT_FALSE(hasRun);
  timeline.ResumeTimeline(TimerStopPurpose::BoostPopupOpen);
  game.Do("run 1");
  EXPECT_TRUE(hasRun);
}

}  // namespace
}  // namespace ladle::world
