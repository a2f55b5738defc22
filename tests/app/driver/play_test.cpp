#include <gmock/gmock.h>

#include "app/host/host.hpp"
#include "app/player/errands.hpp"
#include "app/player/player.hpp"
#include "engine/ui/frame.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/presentation/canvases/unlock_popup_data.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "services/online/advertisements.hpp"
#include "support/running_game.hpp"

namespace ladle::world {
namespace {

using namespace testing;

struct Play : Test, RunningGame {
  Play() : RunningGame({.tutorials = Tutorials::Off}) {}
  static std::vector<std::string> Whats(const JsonNode& list) {
    std::vector<std::string> all;
    for (auto& one : list.items()) all.emplace_back(one["what"].text());
    return all;
  }
};

/// docs/balance.md tells what this protects.
TEST_F(Play, InTheFirstQuarterOfAnHourThereIsAlwaysSomethingToBuySoon) {
  const JsonNode played = Do("play 900");
  int last = 0, longest = 0;
  for (auto& purchase : played["purchases"].items()) {
    int second = int(purchase["second"].number());
    longest = std::max(longest, second - last);
    last = second;
  }
  EXPECT_LE(std::max(longest, 900 - last), 120);
  EXPECT_THAT(Whats(played["purchases"]), IsSupersetOf({"PL3", "potato", "table 3", "cook 2", "waiter 2"}));
  EXPECT_THAT(Get<MenuDeckAccessor>().RecipesAtDeck(), Contains("cheeseburger"));
  EXPECT_THAT(Whats(played["deeds"]), Contains(StartsWith("mission 6:")));
}

TEST_F(Play, WatchesAVideoForABoostOnlyWhenToldTo) {
  Do("console offer-boost Cutter");
  EXPECT_THAT(Whats(Do("play 8")["deeds"]), Not(Contains("CutterBoost")));
  EXPECT_THAT(Whats(Do("play 8 boosts=always")["deeds"]), Contains("CutterBoost"));
  EXPECT_THAT(Refused("play 1 boosts=often"), HasSubstr("never or random or always"));
  EXPECT_THAT(Refused("play 1 bosts=always"), HasSubstr("bosts"));
}

TEST_F(Play, LetsOffersPassWhenTheDaysVideosAreUsedUpAsTheButtonSays) {
  Get<zeph::IAdDataGetter>().SetRewardedVideoWatchedCount(30);
  Get<EconomyContextAccessor>().Get("BT").RemoveCurrency(Balance("BT"));  // or he would pay with a ticket
  Do("console offer-boost ProductSale");
  EXPECT_THAT(Do("play 3 boosts=always")["mishaps"].items(), IsEmpty());
  Tap("SaleOffer");
  Do("tap Buttons/Video");
  Do("run 0.3");
  EXPECT_EQ(Text("Buttons/Video/Why"), "No more videos today");
  EXPECT_FALSE(Shows("Buttons/Video/Loading"));
}

TEST_F(Play, TakesTheShopsFreeItemsAndItsVideosOnlyWhenToldTo) {
  const int gems = Balance("HC").ToInt();
  auto isFree = StartsWith("free ");
  EXPECT_THAT(Whats(Do("play 30")["deeds"]), AllOf(IsSupersetOf({"free HC", "free DT"}), Contains(isFree).Times(2)));
  const JsonNode played = Do("play 20 shop=videos");
  EXPECT_THAT(Whats(played["deeds"]), AllOf(Contains("free SC"), Contains(isFree).Times(5)));
  EXPECT_GE(Balance("HC").ToInt(), gems + 10);
}

TEST_F(Play, SpendsGemsOnlyWhenToldTo) {
  auto spends = Contains(HasSubstr(" gems for "));
  Do("console add-gem 200");
  EXPECT_THAT(Whats(Do("play 120")["deeds"]), Not(spends));
  EXPECT_THAT(Whats(Do("play 60 gems=cleverly")["deeds"]), spends);
}

TEST_F(Play, PaysInGemsForWhatHeLacksCoinsFor) {
  Do("console add-gem 100");
  player::Player player(driver().host(), {}, 1);
  player.play(0);
  Get<EconomyContextAccessor>().Get("SC").RemoveCurrency(Balance("SC"));
  buyAtPlus(player, UnlockableType::ProductLineUnlock, "PL2");
  unlock(player, Get<ProductContextAccessor>().Get("lettuce"));
  EXPECT_TRUE(Get<ProductContextAccessor>().Get("lettuce").IsUnlocked());
  EXPECT_LT(Balance("HC").ToInt(), 150);
}

TEST_F(Play, ClosesAScreenThatHeDoesNotKnowOrSaysThatHeIsStuck) {
  Do("open CustomerSatisfaction");
  Do("play 0");
  EXPECT_FALSE(Get<IUICanvasManager>().IsAnyPopupOpen());

  Do("open CustomerSatisfaction");
  player::Hands(driver().host()).uppermost()->get<Frame>()->setDismissible(false);
  EXPECT_THAT(Refused("play 100"), AllOf(HasSubstr("stuck"), HasSubstr("a way out of CustomerSatisfaction")));
}

}  // namespace
}  // namespace ladle::world
