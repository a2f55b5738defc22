#include <fstream>
#include <map>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/data/persistent_universe_state_data.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/shop/shop_items.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/timeline.hpp"
#include "support/running_game.hpp"

namespace ladle::world {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;
using testing::IsEmpty;

struct Shopper : RunningGame {
  explicit Shopper(Driver::Settings settings = {.tutorials = Tutorials::Off}) : RunningGame(std::move(settings)) {
    Do("run 1");
  }
  int Has(const std::string& currency) { return Balance(currency).ToInt(); }
  std::size_t Pending() { return Get<const PersistentUniverseStateData>().pendingPurchasedItemsData.size(); }
  bool IsOpen(const std::string& screen) { return Get<IUICanvasManager>().IsCanvasOpen(screen); }
  void GoTo(const std::string& currency) {
    Get<IUICanvasManager>().RequestCanvas("Shop", ShopUIData{"Footer", currency});
    Do("run 1");
  }
  void Buy(const std::string& pack) {
    Tap(pack + "/Buy");
    Do("run 1");
  }
  void Claim() { Tap("ShopPurchasedItems/Panel/Body/Claim"); }
  void WatchFor(const std::string& card) {
    Tap(card + "/Ad/Watch");
    Do("run 5");
    Tap("Top/Close");
  }
};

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

/// The files that matter to a purchase, as a kill would leave them now.
using Files = std::map<fs::path, std::string>;
const fs::path receipts = "cloud/store.json";

Files FilesOf(const fs::path& data) {
  Files files;
  for (auto& entry : fs::recursive_directory_iterator(data)) {
    fs::path name = entry.path().lexically_relative(data);
    if (!entry.is_regular_file() || (name != receipts && *name.begin() != "Saves")) continue;
    std::ifstream stream(entry.path(), std::ios::binary);
    files[name].assign(std::istreambuf_iterator<char>(stream), {});
  }
  return files;
}

TEST(Shop, GivesTheGoodsOnceWhereverTheGameIsKilled) {
  TemporaryFolder data, before;
  std::vector<Files> kills;
  Files unfinished;
  int gems = 0;
  {
    Shopper game({.data = data.path(), .tutorials = Tutorials::Off});
    gems = game.Has("HC");
    game.GoTo("HC");
    fs::copy(data.path(), before.path(), fs::copy_options::recursive);
    for (std::string key : {"gems-550/Buy", "ShopPurchasedItems/Panel/Body/Claim"}) {
      unfinished = FilesOf(data.path());  // in the end, as they are before the claim
      game.Do("tap " + key);
      for (int frame = 0; frame < 120; ++frame) {
        if (Files files = FilesOf(data.path()); kills.empty() || files != kills.back()) kills.push_back(files);
        game.Do("run 0.016");
      }
    }
  }
  auto approval = std::ranges::find_if(kills, [](auto& files) { return files.contains(receipts); });
  ASSERT_GE(kills.end() - approval, 3) << "approved, pending, claimed";
  // Within a frame: the receipt is written and the save is not; the save is written and the receipt not finished.
  Files unsaved = kills.front();
  unsaved[receipts] = unfinished[receipts] = approval->at(receipts);
  kills.insert(kills.end(), {unsaved, unfinished});

  for (std::size_t i = 0; i < kills.size(); ++i) {
    SCOPED_TRACE(i);
    TemporaryFolder left;
    fs::copy(before.path(), left.path(), fs::copy_options::recursive);
    for (auto& [name, bytes] : kills[i]) std::ofstream(left.path() / name, std::ios::binary) << bytes;
    Shopper game({.data = left.path(), .tutorials = Tutorials::Off});
    game.Do("run 3");
    if (game.IsOpen("ShopPurchasedItems")) game.Claim();
    EXPECT_EQ(game.Has("HC"), gems + (kills[i].contains(receipts) ? 550 : 0));
    EXPECT_EQ(game.Pending(), 0u);
    EXPECT_THAT(FilesOf(left.path())[receipts], testing::Not(HasSubstr("gems-550")));
  }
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
  EXPECT_THAT(game.Text("HC/Next"), HasSubstr("Next free: 00:01:"));
  game.Do("put-away 120");
  game.Do("run 1");
  EXPECT_TRUE(game.Sees("HC/Free/1/Take"));
  EXPECT_FALSE(game.Shows("HC/Next"));
}

TEST(Shop, SellsCoinsForAnAdvertisementOrGemsAndLeadsThePoorToTheGems) {
  Shopper game;
  const int gems = game.Has("HC"), coins = game.Has("SC");
  game.Tap("InGame/Top/Counters/Coins/Plus");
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
