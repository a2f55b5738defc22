/*
 * Drives the display around the kitchen view, mostly through a game whose screens are chosen by
 * each test, and reads back texts, icons and visibility. A test usually changes the state by a
 * console command, a signal or a direct call, runs some seconds so that the display can follow,
 * and then looks. Reading signals empties their record, so each look sees only what came since the
 * last one. Several tests restart the game to check what is kept and how time away is counted.
 */
#include <gmock/gmock.h>

#include "engine/prefab/prefabs.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/decoration/decoration_mode_ui_manager.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/rewards/daily_reward_accessor.hpp"
#include "game/economy/rewards/restaurant_manager_system.hpp"
#include "game/presentation/canvases/ui_openers.hpp"
#include "game/presentation/hud/chest_button_ui_view.hpp"
#include "game/presentation/hud/customer_satisfaction_ui.hpp"
#include "game/presentation/hud/economy_view_ui.hpp"
#include "game/presentation/hud/exclamations.hpp"
#include "game/presentation/hud/hud_column.hpp"
#include "game/presentation/panels/openable_ui_element.hpp"
#include "game/presentation/screens_game.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/events/order_ui_data.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/news.hpp"
#include "game/world_core/interfaces/reward_system.hpp"
#include "game/world_core/interfaces/world_completion.hpp"
#include "kernel/signals.hpp"
#include "support/bought_restaurant.hpp"
#include "support/popups.hpp"

namespace ladle::world {
namespace {

using namespace testing;

// Empties the account before adding, so the result is exactly the amount whatever was there
// before. With 0 it leaves the player without coins.
void SetCoins(RunningGame& game, int amount) {
  EconomyAccessor& coins = game.Get<EconomyContextAccessor>().Get("SC");
  coins.RemoveCurrency(coins.CurrentAmount());
  coins.AddCurrency(amount);
}

// The plus beside the coins depends on the Shop as its button does, so both are expected to be
// absent together, while Ranks opens the framed Leaderboard.
TEST(Hud, HasAButtonOnlyWhereThereIsAScreen) {
  ScreensGame game({{"Leaderboard", Framed("popup")}, {"Shop", ""}});
  EXPECT_FALSE(game.Sees("Shop") || game.Sees("Coins/Plus"));
  game.Tap("Ranks");
  EXPECT_TRUE(game.Canvases().IsCanvasOpen("Leaderboard"));
}

// A layout file in the folder of the left side is enough to add a button, without any code for it.
// The content is declared before the game because the game reads the folder from its path.
TEST(Hud, AFeaturesButtonOpensItsScreen) {
  const ScreensContent content({{"Missions", Framed("popup")}});
  content.folder.write("screens/hud/left/20-TestButton.json", R"({
    "extends": "screens/parts/side-button.json",
    "components": {"Button": {"call": {"target": "/", "method": "Open", "with": "Missions"}}}})");
  RunningGame game({.content = {content.folder.path()}, .tutorials = Tutorials::Off});
  game.Do("run 1");
  game.Tap("Left/TestButton");
  EXPECT_TRUE(game.Get<IUICanvasManager>().IsCanvasOpen("Missions"));
}

// The counter shows the balance less what is still in the air, and not less than 0. Of 150 coins
// with 100 flying in 10 landings it shows 50, and each landing releases 10. With 155 coins after
// one landing that makes 155 - 90 = 65.
TEST(Hud, ACounterClimbsWithEachLanding) {
  ScreensGame game;
  auto& counter = game.On<EconomyViewUI>("Top/Counters/Coins");
  auto shown = [&] { return game.Text("Top/Counters/Coins/Value"); };
  SetCoins(game, 150);
  counter.SetSimulatedAmount(100, 10);
  EXPECT_EQ(shown(), "50");
  counter.ChangeSimulatedAmount();
  SetCoins(game, 155);
  EXPECT_EQ(shown(), "65");
  SetCoins(game, 20);
  EXPECT_EQ(shown(), "0") << "he has spent what is still in the air";
  // Nine landings are outstanding and eleven come, so the surplus must not lift the counter above
  // the balance of 20.
  for (int landing = 0; landing < 11; ++landing) counter.ChangeSimulatedAmount();
  EXPECT_EQ(shown(), "20");
  // An amount without landings has no share to divide into, and nothing may be withheld for it.
  counter.SetSimulatedAmount(100, 0);
  EXPECT_EQ(shown(), "20");
  // A share is 10 / 3 cut to 3, so one landing gives 20 - 10 + 3 = 13.
  counter.SetSimulatedAmount(10, 3);
  counter.ChangeSimulatedAmount();
  EXPECT_EQ(shown(), "13") << "shares are whole";
}

// A second request does not prolong a bubble that is open: asked at 0 s and again at 3 s, it is
// gone at 4.3 s. At 4.02 s it is just closing, and a request then must start it afresh, so that it
// still shows 3 s later.
TEST(Hud, ABubbleKeepsItsTimeUnlessItIsClosing) {
  ScreensGame game;
  game.Do("tap Coins/Ask");
  game.Do("run 3");
  game.Do("tap Coins/Ask");
  game.Do("run 1.3");
  EXPECT_FALSE(game.Shows("Coins/Info"));
  game.Do("tap Coins/Ask");
  game.Do("run 4.02");
  game.On<EconomyViewUI>("Top/Counters/Coins").ShowInfoBox();
  game.Do("run 3");
  EXPECT_TRUE(game.Shows("Coins/Info"));
}

// The coins' bubble would have time left at 1.5 s, as a lone one lasts about four, so it is the
// opening of the gems' bubble that removes it.
TEST(Hud, ABubbleMakesWayForTheNext) {
  ScreensGame game;
  game.Do("tap Coins/Ask");
  game.Do("run 1");
  game.Do("tap Gems/Ask");
  game.Do("run 0.5");
  EXPECT_TRUE(game.Shows("Gems/Info"));
  EXPECT_FALSE(game.Shows("Coins/Info"));
}

// One level-up leads to exactly one claim that carries both levels of the event. The experience
// added afterwards has to move the level shown on the star away from 1.
TEST(Hud, ANewLevelIsShownAndClaimedOnce) {
  ScreensGame game;
  game.Do(R"(fire LevelUpEvent {"PreviousLevel": 3, "CurrentLevel": 4})");
  game.Do("run 5");
  auto claims = game.Signals("LevelUpClaimEvent");
  ASSERT_THAT(claims, SizeIs(1));
  EXPECT_EQ(toJson(claims[0]), R"({"PreviousLevel":3,"CurrentLevel":4})");
  game.Do("console add-experience 100");
  EXPECT_NE(game.Text("Level/Star/Text"), "1");
}

// The restart after the remote command is needed for the switch to take effect. The second one
// shows that the unclaimed level is stored, as the first tap on the level still claims it. Only
// with the reward collected does the same tap open WorldInfo.
TEST(Hud, ARemoteSwitchLeavesTheClaimOfALevelToATapAlsoAfterARestart) {
  ScreensGame game(std::map<std::string, std::string>{{"WorldInfo", Framed("popup")}});
  game.Do("remote disable_level_up_popup true");
  game.Restart();
  game.Do(R"(fire LevelUpEvent {"PreviousLevel": 3, "CurrentLevel": 4})");
  game.Do("run 5");
  EXPECT_THAT(game.Signals("LevelUpClaimEvent"), IsEmpty());
  game.Restart();
  game.Tap("Level/About");
  auto claims = game.Signals("LevelUpClaimEvent");
  ASSERT_THAT(claims, SizeIs(1));
  EXPECT_EQ(toJson(claims[0]), R"({"PreviousLevel":3,"CurrentLevel":4})");
  game.Do("run 2");
  game.Tap("Choices/Collect");
  game.Tap("Level/About");
  EXPECT_TRUE(game.Canvases().IsCanvasOpen("WorldInfo"));
}

TEST(Hud, ALevelThatWaitsForItsTapIsClaimedBeforeTheNextAndAfterTheSwitchIsTurnedOff) {
  ScreensGame game(std::map<std::string, std::string>{{"WorldInfo", Framed("popup")}});
  game.Do("remote disable_level_up_popup true");
  game.Restart();
  // Each call returns only the claims since the previous call, so the lists below do not add up.
  auto claimed = [&] {
    std::vector<std::string> levels;
    for (auto& claim : game.Signals("LevelUpClaimEvent")) levels.push_back(toJson(claim));
    return levels;
  };
  game.Do(R"(fire LevelUpEvent {"PreviousLevel": 3, "CurrentLevel": 4})");
  EXPECT_THAT(claimed(), IsEmpty());
  // One level at most waits: a new level-up first claims the waiting 3 to 4 and then waits itself
  // as 4 to 5.
  game.Do(R"(fire LevelUpEvent {"PreviousLevel": 4, "CurrentLevel": 5})");
  EXPECT_THAT(claimed(), ElementsAre(R"({"PreviousLevel":3,"CurrentLevel":4})"));
  game.Do("remote disable_level_up_popup false");
  game.Restart();
  // With the switch off, the new level is claimed without a tap, but 4 to 5 is still waiting from
  // before the restart and has to go first.
  game.Do(R"(fire LevelUpEvent {"PreviousLevel": 5, "CurrentLevel": 6})");
  EXPECT_THAT(claimed(),
              ElementsAre(R"({"PreviousLevel":4,"CurrentLevel":5})", R"({"PreviousLevel":5,"CurrentLevel":6})"));
}

// Thirty hours less two seconds read as one day and five hours, as started hours are cut off.
TEST(Hud, TheManagersTimeRunsDownAlsoWhileAway) {
  ScreensGame game({{"Manager", Framed("popup")}, {"OfflineIncome", ""}});
  EXPECT_FALSE(game.Shows("Right/Manager/Tag"));
  game.Get<RestaurantManagerSystem>().IncreaseManagerDuration(30, 8);
  game.Do("run 2");
  EXPECT_EQ(game.Text("Right/Manager/Tag"), "01d 05h");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  // The time away leaves 18 s of the thirty hours, and after one more second the tag must read
  // between 10 and 19 s. The pattern leaves room for the time that the start takes.
  game.Restart(30 * 3600 - 20);
  game.Do("run 1");
  EXPECT_THAT(game.Text("Right/Manager/Tag"), MatchesRegex("1.s"));
  game.Do("run 20");
  EXPECT_FALSE(game.Shows("Right/Manager/Tag"));
}

// Each ingredient has a toast of its own. At 6 s the one for the bun has run out, while the
// tomato's was renewed at 3 s and still stands, so its button can be tapped.
TEST(Hud, AToastIsRenewedAndLeadsToItsLine) {
  ScreensGame game;
  auto lack = [&](std::string what) { game.Get<SignalBus>().fire(NotEnoughIngredientEvent{what}); };
  lack("tomato");
  lack("bun");
  game.Do("run 3");
  lack("tomato");
  game.Do("run 3");
  EXPECT_FALSE(game.Shows("notEnoughIngredients_bun"));
  EXPECT_THAT(game.Text("notEnoughIngredients_tomato/Text"), StartsWith("Tomato"));
  game.Tap("Go");
  EXPECT_TRUE(game.Canvases().IsCanvasOpen("ProductLine"));
}

TEST(Hud, AToastLeadsNowhereWhereNothingCanBeImproved) {
  ScreensGame game;
  // Puts the tomato at its last level by writing to the stored state, without paying for the steps
  // between. Its toast must then come without the Go button, while the bun's keeps its own.
  auto& products = game.driver().world().Data().StateData->persistentProductData;
  products.Require("tomato")->currentLevelState = game.Get<ProductContextAccessor>().Get("tomato").LevelStateCount();
  for (const char* product : {"tomato", "bun"}) game.Get<SignalBus>().fire(NotEnoughIngredientEvent{product});
  game.Do("run 1");
  EXPECT_THAT(game.Text("notEnoughIngredients_tomato/Text"), StartsWith("Tomato"));
  EXPECT_FALSE(game.Shows("notEnoughIngredients_tomato/Go"));
  EXPECT_TRUE(game.Sees("notEnoughIngredients_bun/Go"));
}

TEST(Hud, AToastTakesNoTouchesWhileItComesOrGoes) {
  ScreensGame game;
  game.Get<SignalBus>().fire(NotEnoughIngredientEvent{"tomato"});
  // Looks every tenth of a second, so faults are checked while the toast appears, stands and
  // leaves. The limit of 100 glances, or 10 s, ends the loop if it stays, and the check below then
  // fails.
  for (int glance = 0; glance < 100 && game.Shows("notEnoughIngredients_tomato"); ++glance) {
    ASSERT_THAT(game.TakeFaults(), testing::IsEmpty());
    game.Do("run 0.1");
  }
  EXPECT_FALSE(game.Shows("notEnoughIngredients_tomato"));
}

// The second prompt comes at 1.5 s, while the first is still shown. A prompt is gone 2.5 s after
// its call, so the text seen at 3 s proves that the time was started again.
TEST(Hud, ThePromptToGoOnlineBeginsAnew) {
  ScreensGame game;
  EXPECT_FALSE(game.Shows("Prompts/Offline"));
  for (int prompt = 0; prompt < 2; ++prompt) {
    game.On<UIOpenerButton>("InGame").PromptConnectToInternet();
    game.Do("run 1.5");
    EXPECT_THAT(game.Text("Prompts/Offline"), HasSubstr("internet"));
  }
  game.Do("run 1");
  EXPECT_FALSE(game.Shows("Prompts/Offline"));
}

TEST(Hud, TheOrderListFollowsTheKitchen) {
  using enum BixOrderStatus;
  ScreensGame game;
  // The event holds a pointer to this lambda's own parameter, which ends with the call. A listener
  // must copy what it needs while fire runs and may not keep the pointer.
  auto tell = [&](OrderUIData order) { game.Get<SignalBus>().fire(OrderUpdateEvent{&order}); };
  // The values after the number are the status of the order and then those of its first and second
  // dish. The first three orders name no food, so their rows have to do with the plain plate.
  tell({41, Ready, Completed, Completed});
  tell({42, Cooking, Completed, Cooking});
  tell({43, Canceled, Canceled, InQueue});
  tell({.ID = 44, .Status = InQueue, .Food1 = "burger", .Food2 = "omelette"});
  tell({.ID = -1, .Status = Cooking, .Food1 = "salad", .Food2 = "salad"});
  game.Do("run 1");
  game.Tap("OrderButton");
  EXPECT_EQ(game.Text("Rows/41/Number"), "#41");
  EXPECT_EQ(game.Text("Rows/-1/Number"), "") << "a delivery has a picture instead";
  EXPECT_TRUE(game.Shows("Rows/-1/Delivery") && !game.Shows("Rows/41/Delivery"));
  EXPECT_EQ(game.On<ImageView>("Rows/44/First/Icon").icon(), "Burger");
  EXPECT_EQ(game.On<ImageView>("Rows/44/Second/Icon").icon(), "Omelette");
  EXPECT_EQ(game.On<ImageView>("Rows/41/First/Icon").icon(), "Plate") << "nobody said what it is";
  EXPECT_EQ(game.Text("Rows/42/Second"), "Cooking");
  // A delivered order loses its row, and one first heard of as delivered gets none. A canceled
  // order may come back to cooking, and its row must follow.
  tell({42, Delivered, Completed, Canceled});
  tell({7, Delivered, Completed, Completed});
  tell({43, Cooking, Canceled, Cooking});
  EXPECT_FALSE(game.Shows("Rows/42") || game.Shows("Rows/7"));
  EXPECT_EQ(game.Text("Rows/43/Second"), "Cooking");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  EXPECT_FALSE(game.Shows("OrderButton"));
  game.Tap("Orders/Panel/Close");
  EXPECT_TRUE(game.Shows("OrderButton"));
  game.Tap("DebugUI/Handle");
  // The dots in the pattern stand for whatever character separates the entries.
  EXPECT_THAT(game.Text("DebugUI/Panel/Orders"), ContainsRegex("InQueue: 4.Cooking: 1.Canceled: 1.Delivered: 3"));
  game.Tap("DebugUI/Handle");
}

TEST(Hud, TheMoodGlidesThroughItsFaces) {
  ScreensGame game;
  auto& face = game.On<ImageView>("Mood");
  auto& updated = game.Get<CustomerSatisfactionSystem>().SatisfactionUpdated();
  // Eight seconds let the mood settle at the low end before the rise begins.
  updated(0.2f);
  game.Do("run 8");
  updated(1.5f);
  // Begins with the face now shown, so back() has something to compare with. Only changes are
  // added, sampled for 6 s in steps of a tenth, so a jump past the middle face would be noticed.
  std::vector<std::string> faces{face.icon()};
  for (int step = 0; step < 60; ++step) {
    game.Do("run 0.1");
    if (face.icon() != faces.back()) faces.push_back(face.icon());
  }
  EXPECT_THAT(faces, ElementsAre("Angry", "Bored", "Happy"));
  // The second tap must not close the meter that the first one opened. It goes by itself within
  // 2.5 s.
  game.Tap("Mood");
  game.Tap("Mood");
  EXPECT_TRUE(game.Shows("Left/Meter"));
  game.Do("run 2.5");
  EXPECT_FALSE(game.Shows("Left/Meter"));
}

TEST(Hud, TheDailyButtonCountsDownAfterAClaim) {
  ScreensGame game({{"DailyReward", Framed("popup")}});
  EXPECT_EQ(game.Text("Daily/Tag"), "Ready");
  auto& daily = game.Get<DailyRewardAccessor>();
  // The time passed here acts as the moment from which the next reward is ready: five seconds
  // ahead counts down, and the present moment further below gives Ready.
  daily.IncreaseClaimedRewardAmount(game.Get<Clock>().utc() + std::chrono::seconds(5));
  game.Do("run 1");
  EXPECT_THAT(game.Text("Daily/Tag"), MatchesRegex("0.s"));
  EXPECT_FALSE(game.Shows("Daily/Badge/Mark"));
  game.Do("run 6");
  EXPECT_EQ(game.Text("Daily/Tag"), "Ready");
  EXPECT_TRUE(game.Shows("Daily/Badge/Mark"));

  // The clock was ahead, and is put right
  const Utc now = game.Get<Clock>().utc();
  // A claim stored 9000 hours ahead must not lock the button for that long, so the wait is cut to
  // one day.
  daily.IncreaseClaimedRewardAmount(now + std::chrono::hours(9000));
  game.Do("run 1");
  EXPECT_THAT(game.Text("Daily/Tag"), MatchesRegex("01d.*")) << "nobody waits longer than a day";
  daily.IncreaseClaimedRewardAmount(now);
  game.Do("run 1");
  EXPECT_EQ(game.Text("Daily/Tag"), "Ready");
  // Setting the clock back leaves the last claim about two hours in the future, so the tag counts
  // hours again.
  game.driver().setClock(now - std::chrono::hours(2));
  game.Do("run 1");
  EXPECT_THAT(game.Text("Daily/Tag"), MatchesRegex(".*h.*"));
}

TEST(Hud, OfflineEarningsGreetWhoWasAway) {
  ScreensGame game({{"OfflineIncome", Framed("popup")}});
  EXPECT_FALSE(game.Canvases().IsAnyPopupOpen());
  // Gives the restaurant something to earn with, as the greeting is about income. The short
  // absence comes first, so that 30 s are shown to be too little before three hours are enough.
  BuyEverything(game.driver().world());
  for (auto [secondsAway, isGreeted] : {std::pair(30, false), {3 * 3600, true}}) {
    game.Restart(secondsAway);
    game.Do("run 1");
    EXPECT_EQ(game.Canvases().IsCanvasOpen("OfflineIncome"), isGreeted);
  }
}

TEST(Hud, PantryAndLineCallWhileAProductCanBeBought) {
  ScreensGame game;
  game.Do("console purchase-product-line PL2");
  // Takes the expected marks in the order pantry, first line, second line, and runs a second
  // beforehand so that they can follow the last change.
  auto expectCalls = [&](bool pantry, bool bakery, bool garden) {
    game.Do("run 1");
    EXPECT_EQ(game.Shows("Pantry/Badge/Mark"), pantry);
    EXPECT_EQ(game.Shows("PL1/News/Sign/Pop"), bakery);
    EXPECT_EQ(game.Shows("PL2/News/Sign/Pop"), garden);
  };
  game.Do("console add-gold 1000");
  expectCalls(false, false, true);  // for lettuce: the pantry does not know a line that came later
  game.Do("console add-gold 1e9");
  expectCalls(true, true, true);
  // Buying the dough silences the first line only, while the pantry still has something else to
  // call for.
  game.Do("console purchase-product dough");
  expectCalls(true, false, true);  // it is on its way
  SetCoins(game, 0);
  expectCalls(false, false, false);
}

// Money alone is not enough for the pantry's mark. Between the purchase of the noodles and their
// arrival the next product cannot be bought yet, although the coins would allow it, and 30 s later
// the mark is back.
TEST(Hud, ThePantryDoesNotCallForWhatComesAfterAProductOnItsWay) {
  ScreensGame game;
  game.Do("console switch-world JapanWorld");
  game.Do("run 8");
  game.Tap("Body/Open");
  game.Do("run 3");
  auto calls = [&] {
    game.Do("run 1");
    return game.Shows("Pantry/Badge/Mark");
  };
  SetCoins(game, 1'000'000);
  EXPECT_TRUE(calls());
  game.Do("console purchase-product noodles");
  EXPECT_FALSE(calls()) << "soy comes after them";
  game.Do("run 30");
  EXPECT_TRUE(calls());
}

// The mark needs both the price and the ingredients of the next recipe. Each step takes one of
// them away or brings it back, and a later recipe that could be made does not count while the next
// one has to wait.
TEST(Hud, TheMenuCallsForTheNextRecipeOnly) {
  ScreensGame game({{"Menu", Framed("popup")}});
  HoldBackRewards(game);
  auto calls = [&] {
    game.Do("run 1");
    return game.Shows("Menu/Badge/Mark");
  };
  game.Do("console add-gold 1e9");
  EXPECT_FALSE(calls()) << "the soup wants tomatoes";
  game.Do("console purchase-product-line PL2");
  // Leaves ample time for the line and its tomatoes to arrive, since a purchase takes effect only
  // after a wait.
  game.Do("run 600");
  EXPECT_TRUE(calls());
  SetCoins(game, 0);
  EXPECT_FALSE(calls());
  game.Do("console add-gold 1e9");
  EXPECT_TRUE(calls());
  game.Do("console purchase-recipe soup");
  EXPECT_FALSE(calls()) << "the salad wants lettuce";
  game.Do("console unlock-product lettuce");
  EXPECT_TRUE(calls());
  game.Do("console purchase-recipe salad");
  game.Do("console purchase-product potato");
  game.Do("run 15");
  EXPECT_TRUE(calls());
  game.Do("console purchase-recipe fries");
  EXPECT_FALSE(calls()) << "they are on their way";
}

TEST(Hud, TheOtherBadgesCallWhileThereIsNews) {
  // One event stands behind both interfaces, so a single call tells the shop's and the
  // decoration's badge. The object is declared before the game, so it outlives the badges that
  // subscribe to it.
  struct News final : IFreeShopItems, INewDecorationSpots {
    Subscription RegisterToFreeClaimExists(std::function<void(bool)> tell) override { return changed.add(tell); }
    Subscription RegisterToNewDecorationSpot(std::function<void(bool)> tell) override { return changed.add(tell); }
    Event<bool> changed;
  } news;
  ScreensGame game({{"Shop", Framed("popup")}, {"Worlds", Framed("popup")}, {"decorationFooterUI", Framed("popup")}});
  Container shop;
  shop.bindInstance<IFreeShopItems>(news);
  shop.bindInstance<INewDecorationSpots>(news);
  shop.start();
  // Adds a further badge component beside the game's own and fills it from the local container,
  // which makes it listen to the news above.
  shop.inject(game.On<ShopExclamation>("InGame").object().add<ShopExclamation>());
  shop.inject(game.On<DecorationExclamation>("InGame").object().add<DecorationExclamation>());
  game.Do("run 1");
  auto& signals = game.Get<SignalBus>();
  for (bool isNews : {true, false, true}) {
    news.changed(isNews);
    // The badge of the worlds hears no such event. An unlocked world switches it on, and the end
    // of the unlocking animation on the map switches it off.
    isNews ? signals.fire(WorldUnlockedEvent{}) : signals.fire(SagaMapWorldUnlockAnimationCompletedEvent{});
    game.Do("run 1");
    for (std::string button : {"Shop", "Decoration", "Worlds"})
      EXPECT_EQ(game.Shows(button + "/Badge/Mark"), isNews) << button;
  }
}

// The pantry's screen is open when the mode begins and must be closed by it. While decorating, the
// Done button shows and the mood is hidden, and leaving the mode turns both round.
TEST(Hud, TheDecorationModeClosesScreensAndTakesThePlaceOfTheDisplay) {
  ScreensGame game;
  auto& mode = game.Get<DecorationModeUIManager>();
  game.Tap("Pantry");
  for (bool isDecorating : {true, false}) {
    mode.SetVisibility(isDecorating);
    game.Do("run 1");
    EXPECT_EQ(game.Canvases().IsDecorationModeActive(), isDecorating);
    EXPECT_FALSE(game.Canvases().IsAnyPopupOpen());
    EXPECT_EQ(game.Shows("Mode/Done"), isDecorating);
    EXPECT_NE(game.Sees("Mood"), isDecorating);
  }
  EXPECT_TRUE(game.Sees("Pantry") && game.Sees("Mood"));
}

TEST(Hud, AColumnClosesItsGapsAndGoesOnFurtherIn) {
  ScreensGame game({{"DailyReward", Framed("popup")}, {"Manager", Framed("popup")}});
  Object& column = game.On<HudColumn>("Sides/Right").object();
  // Gives the middle of an item within its parent, so places can be compared whatever the column's
  // own position is.
  auto place = [](Object& item) { return Rectangle::of(item)->rectIn(*item.parent()).middle(); };
  glm::vec2 first = place(*column.find("Daily"));
  auto& daily = *column.find("Daily")->get<OpenableUIElement>();
  // Once the first button is closed, the second must take exactly its place and leave no gap.
  daily.SetVisualState(false, 1, true);
  EXPECT_FALSE(game.Sees("Daily"));
  EXPECT_EQ(place(*column.find("Manager")), first);
  daily.SetVisualState(true, 0.66f, false);
  game.Do("run 1");
  EXPECT_TRUE(game.Sees("Daily"));
  Object* last = nullptr;
  // Counts on from the two buttons already there and adds three. The fifth no longer fits below
  // the others and has to begin a new row 126 further in, at the height of the first.
  for (int buttons = 2; buttons < 5; ++buttons)
    (last = &column.addChild("More"))->add<Rectangle>().setSizeDelta({100, 96});
  EXPECT_EQ(place(*last), first - glm::vec2(126, 0));
}

}  // namespace
}  // namespace ladle::world
