/*
 * Tests the reusable parts of screens, namely the gem dialog, reward and ingredient cells,
 * switches and dynamic layouts. Apart from the price calculation, which is called directly, each
 * test writes its parts as JSON into one popup that is open when the test begins, and then reads
 * back what they show. Closing, reopening and restarting check what goes with the screen and what
 * is kept.
 */
#include <gmock/gmock.h>

#include "engine/device/preferences.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/data/universe_data.hpp"
#include "game/presentation/cells/hc_spend_ui.hpp"
#include "game/presentation/cells/ingredient_ui.hpp"
#include "game/presentation/cells/reward_cells.hpp"
#include "game/presentation/panels/dynamic_layouts.hpp"
#include "game/presentation/screens_game.hpp"

namespace ladle::world {
namespace {

using namespace testing;

/// A popup of these children, open.
struct Popup : ScreensGame {
  // The children are the inside of a JSON object, without its braces. The second of running lets
  // the popup finish opening before a test taps anything.
  explicit Popup(const std::string& children)
      : ScreensGame({{"Truck", Framed("popup", R"("PlainScreen": {})", children)}, {"Shop", ""}}) {
    Do("open Truck");
    Do("run 1");
  }
};

// Writes one named JSON member that extends a file of screens/parts and moves it up or down by y.
// Nothing is escaped and no comma follows, so callers join several parts with ", " themselves.
std::string Part(const std::string& name, const std::string& file, int y = 0) {
  return '"' + name + R"(": {"extends": "screens/parts/)" + file +
         R"(.json", "components": {"Rectangle": {"position": [0, )" + std::to_string(y) + "]}}}";
}

// The price is the missing share of the value times a coefficient, rounded up. Of 1500 with 1000
// at hand a third is missing, and 10 / 3 gives 4. Millions use the second coefficient, 0.6 * 20 =
// 12, and 2e12 the third, 0.5 * 30 = 15. A constHC takes the coefficient's place, 0.5 * 12 = 6,
// and a balance that covers the value costs nothing.
TEST(GemDialog, PricesWhatIsMissing) {
  struct Case {
    HCPurchase purchase;
    zeph::BigNum balance;
    int gems;
  };
  const Case cases[] = {
      {{{"SC", 1500}}, 1000, 4},
      {{{"SC", 2.5e6}}, 1e6, 12},
      {{{"SC", 2e12}}, 1e12, 15},
      {{{"SC", 10}}, 0, 10},
      {{.value = {"SC", 1500}, .constHC = 12}, 750, 6},
      {{{"SC", 100}}, 500, 0},
  };
  const int coefficients[] = {10, 20, 30};
  for (auto& one : cases) EXPECT_EQ(CalculateHCAmount(one.purchase, one.balance, coefficients), one.gems);
}

TEST(GemDialog, IsPaidOnceAndClosesByItself) {
  Popup game(R"("Button": {"extends": "screens/kit/button.json"}, )" + Part("Gems", "gem-dialog"));
  auto& dialog = game.On<HCSpendUI>("Truck");
  std::vector<std::string> paid;
  HCPurchase purchase{.value = {"SC", 1e5},
                      .spend = [&](auto&, auto& gems) { paid.push_back(gems.ToString()); },
                      .position = dialog.object().find("../Button")};
  dialog.SetUp(purchase);
  game.Do("run 6.05");
  // The dialog closes by itself after about six seconds. A new request in that moment must bring
  // it back in full, so that Pay can still be tapped a second later.
  dialog.SetUp(purchase);  // while it closes
  game.Do("run 1");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Do("tap Pay");
  // A second payment for the same request must do nothing, which is why only one entry is expected
  // in the list.
  dialog.SpendHC();
  game.Do("run 1");
  EXPECT_THAT(paid, ElementsAre("10 HC"));
  EXPECT_TRUE(game.Sees("Truck/Panel/Close"));

  bool isSentToShop = false;
  Subscription listening = dialog.RequestClose().add([&] { isSentToShop = true; });
  // This price is beyond the player's gems. Pay must then ask for the screen to be closed and may
  // not call spend, so the list keeps its one entry.
  purchase.constHC = 1'000'000;
  dialog.SetUp(purchase);
  game.Do("run 1");
  game.Tap("Pay");
  EXPECT_TRUE(isSentToShop && paid.size() == 1);

  dialog.SetUp(purchase);
  game.Do("run 6.3");
  EXPECT_FALSE(game.Shows("Gems/Dialog"));
  // The dialog is open when its screen closes. After reopening, the screen's close button must be
  // in sight and not covered by a dialog left over.
  dialog.SetUp(purchase);
  game.Canvases().CloseCanvas("Truck");
  game.Do("run 1");
  game.Do("open Truck");
  game.Do("run 1");
  EXPECT_TRUE(game.Sees("Truck/Panel/Close")) << "it went with its screen";
}

TEST(Cells, ShowTheirCurrency) {
  Popup game(Part("Cell", "currency-cell", 120) + ", " + Part("Event", "event-reward", -120));
  auto& cell = game.On<CurrencyRewardVisualizer>("Truck");
  cell.SetImage("Badges[1]");
  cell.SetCurrencyValue({"HC", 1500});
  // A currency that is not known leaves the cell as it was, so the gem and "1.5k" from the line
  // before are still expected.
  cell.SetCurrencyValue({"Shoes", 2});
  EventWorldThresholdRewardData reward;
  reward.currencyValue = {"DT", 2500};
  game.On<EventWorldRewardItem>("Truck").SetUp(reward);
  game.Tap("Event/Info");
  EXPECT_EQ(game.Text("Cell/Text"), "1.5k");
  EXPECT_EQ(game.On<ImageView>("Truck/Cell").icon(), "Gem");
  EXPECT_EQ(game.Text("Event/Text"), "2,500");
  EXPECT_THAT(game.Text("Event/About"), StartsWith("Tokens"));
}

TEST(Cells, AnIngredientShowsThatItLacksAndComesToRest) {
  Popup game(Part("Egg", "ingredient"));
  auto& egg = game.On<IngredientUI>("Truck");
  egg.SetIcon("Egg");
  egg.SetActive(false);
  // The second round starts while the first is still swelling the cell. The scale must
  // nevertheless end at exactly 1, so it may not return to the size found at its own start.
  for (int tap = 0; tap < 2; ++tap) {
    egg.ActivateCantUnlockAnimation();
    game.Do("run 0.1");
    EXPECT_GT(egg.object().localScale().x, 1.1f);
  }
  game.Do("run 1");
  EXPECT_EQ(egg.object().localScale().x, 1);
  EXPECT_EQ(game.On<ImageView>("Truck/Egg").icon(), "Egg");
  EXPECT_TRUE(game.Shows("Egg/Lacking") && !game.Shows("Egg/There"));
}

// Setting the switches up on opening must not count as a click, while one tap gives one event. The
// default asked for at the end is 1, so a 0 can only come from what was stored before the restart.
TEST(Switches, AreRememberedAndOnlyPressesAreReported) {
  Popup game(Part("Switches", "switches"));
  EXPECT_THAT(game.Signals("UIClickAnalyticsEvent"), IsEmpty());
  game.Tap("Switches/Music");
  EXPECT_THAT(game.Signals("UIClickAnalyticsEvent"), SizeIs(1));
  game.Restart();
  game.Do("open Truck");
  game.Do("run 1");
  EXPECT_TRUE(game.Shows("Music/Off") && game.Shows("Sounds/On"));
  EXPECT_EQ(game.Get<Preferences>().integer("Music Enabled", 1), 0);
}

TEST(DynamicLayouts, FollowTheScreenAndTheirNeighbours) {
  // The screen is 9 to 16, halfway between the two references, so Blend is (100 + 300) / 2 = 200
  // wide. Rest begins at the right edge of High, 150 from the centre, and keeps 540 - 150 of the
  // width. B sits 50 right of the row's middle and must stay there when A is switched off, as the
  // baked layout does not close the gap.
  Popup game(R"(
    "Wide": {"components": {"Rectangle": {"size": [100, 100]}}},
    "High": {"components": {"Rectangle": {"size": [300, 100]}}},
    "Blend": {"components": {"Rectangle": {}, "DynamicRectTransform": {"references": [
      {"resolution": [9, 12], "referenceTransform": "../Wide"}, {"resolution": [9, 20], "referenceTransform": "../High"}]}}},
    "Rest": {"components": {"Rectangle": {"insets": [0, 0, 0, 0]}, "DynamicAligner": {"leftRectTransform": "../High"}}},
    "Baked": {"components": {"Rectangle": {"size": [200, 100]}, "Row": {}, "HorizontalLayoutBaker": {}}, "children": {
      "A": {"components": {"Rectangle": {"size": [100, 100]}}}, "B": {"components": {"Rectangle": {"size": [100, 100]}}}}})");
  Object& second = game.On<Rectangle>("Truck/Baked/B").object();
  second.parent()->find("A")->setActive(false);
  game.Do("run 0.1");
  EXPECT_EQ(Rectangle::of(second)->rectIn(*second.parent()).middle().x, 50) << "it keeps its place";
  EXPECT_NEAR(game.On<Rectangle>("Truck/Blend").size().x, 200, 0.1);
  EXPECT_NEAR(game.On<Rectangle>("Truck/Rest").size().x, 540 - 150, 0.1);
  EXPECT_NEAR(game.On<Rectangle>("Truck/Rest").size().y, 1920, 0.1);
}

}  // namespace
}  // namespace ladle::world
