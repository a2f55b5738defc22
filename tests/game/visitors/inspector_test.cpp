/*
 * Sends an inspector into a running restaurant and follows his visit to its end: shabby things
 * replaced in time, or a fine that is paid, waived or settled with a ticket. The fixture brings
 * the restaurant to the level and currency he needs and steps the game by half seconds until a
 * condition holds. Warn leads to the open warning and Fine on to the moment when the fine takes
 * taps, so a test begins at the stage it is about. After a restart or a change of world the
 * preparations have to be made again.
 */
#include <gmock/gmock.h>

#include "engine/scene/scene.hpp"
#include "game/agents/movement.hpp"
#include "game/economy/service/customer_spawn_loop_system.hpp"
#include "game/economy/visitors/inspector_accessor.hpp"
#include "game/visitors/inspector_manager.hpp"
#include "game/visitors/restaurant_inspector.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/level_accessor.hpp"
#include "support/bought_restaurant.hpp"
#include "support/popups.hpp"
#include "support/worlds.hpp"

using namespace ladle;
using namespace ladle::world;

namespace {

struct Inspection : testing::Test {
  RunningGame game{{.tutorials = Tutorials::Off}};

  void SetUp() override {
    HoldBackRewards(game);
    game.Do("console add-experience 150");  // level 3 opens the first spots
    game.Do("console add-currency DT 1000");
    // Keeps customers from being spawned while balances are compared.
    game.Get<CustomerSpawnLoopSystem>().SetSpawnerState(false);
  }
  InspectorAccessor& Rules() { return game.Get<InspectorAccessor>(); }
  // Looked up at each call and not kept, because a restart or another world brings another
  // inspector.
  RestaurantInspector& He() { return *game.Get<InspectorManager>().object().getBelow<RestaurantInspector>(); }
  bool IsOpen(const char* screen = "Inspector") { return game.Get<IUICanvasManager>().IsCanvasOpen(screen); }
  // Asks before each step, so a condition that already holds costs no game time; 40 seconds are at
  // most 80 steps. The condition is asked once more at the end and must bear being called
  // repeatedly.
  bool Within(int seconds, const std::function<bool()>& holds) {
    for (int i = 0; i < seconds * 2 && !holds(); ++i) game.Do("run 0.5");
    return holds();
  }
  bool Leaves() {
    return Within(50, [&] { return !He().Model().isOn(); });
  }
  // A failed ASSERT leaves only this helper, not the test that called it.
  void Warn() {
    game.Do("console send-inspector");
    ASSERT_TRUE(Within(40, [&] { return IsOpen(); })) << "the first visit tells of itself";
    game.Do("run 0.5");
  }
  /// Until the fine is shown and takes taps.
  void Fine() {
    Warn();
    ASSERT_TRUE(Within(65, [&] { return !Rules().IsInspecting(); }));
    // Taps in the first second after the fine appears are ignored.
    game.Do("run 1.2");
  }
};

TEST_F(Inspection, ComesByItselfStandsStillWhileThePlayerDecoratesAndEndsWell) {
  game.Do("run 59");
  EXPECT_FALSE(He().Model().isOn());
  ASSERT_TRUE(Within(40, [&] { return IsOpen(); }));
  game.Do("run 1");
  game.Tap("Warning/Go");
  EXPECT_FALSE(game.Shows("Left/Inspector"));
  // The comparison below is exact, since the timer must stand still while the player decorates.
  float left = Rules().TimerTime;
  game.Do("run 5");
  EXPECT_EQ(Rules().TimerTime, left);

  // Buying something that he did not object to does not end the inspection; the walls do.
  game.Do("console buy-skin entrance 2");
  EXPECT_TRUE(Rules().IsInspecting()) << "that was not shabby";
  game.Do("console buy-skin walls 1");
  game.Do("run 2");
  EXPECT_FALSE(Rules().IsInspecting());
  EXPECT_FALSE(IsOpen());
  EXPECT_EQ(Rules().TimerTime, 0);
  // The success is shown only after decoration mode has been left.
  game.Do("console switch-decoration-mode");
  game.Do("run 3");
  game.Tap("Success/Done");
  EXPECT_TRUE(Leaves());
  EXPECT_FALSE(IsOpen());
}

TEST_F(Inspection, MarksWhatIsStillShabbyAndAcceptsASkinThatWasOwned) {
  const std::string walls = "Walls/Pin/Sign/Pop/Hop/Marker", tiles = "Kitchen floor/Pin/Sign/Pop/Hop/Marker";
  while (game.Get<LevelAccessor>().Level() < 4) game.Do("console add-experience 10");
  // Skin 1 of the walls is now owned, but skin 0 is worn again, so the walls count as shabby.
  game.Do("console buy-skin walls 1");
  game.Do("console wear-skin walls 0");
  game.Do("run 1");
  game.Do("console send-inspector");
  game.Do("run 1");
  game.Do("console wear-skin kitchenFloor 1");  // while he is on his way
  Warn();
  game.Tap("Warning/Go");
  game.Do("run 1.2");
  EXPECT_TRUE(game.Shows(walls + "/Inspected"));
  // The floor was changed before he arrived, so it is not among the things he marks.
  EXPECT_FALSE(game.Shows(tiles + "/Inspected"));

  game.Tap(walls);
  // Wearing the owned skin is enough, without a purchase.
  game.Tap("1/Select");
  game.Do("run 2");
  EXPECT_FALSE(Rules().IsInspecting());
  EXPECT_EQ(Rules().Fine.Amount(), 0);
}

TEST_F(Inspection, TurnsRoundOrStaysAwayWhenAllIsClean) {
  game.Do("console send-inspector");
  game.Do("run 1");
  ASSERT_TRUE(He().Model().isOn());
  game.Do("console wear-skin all 2");
  // He was already on his way and turns back. Sent again into a clean restaurant, he does not
  // appear at all.
  EXPECT_TRUE(Leaves());
  game.Do("console send-inspector");
  game.Do("run 1");
  EXPECT_FALSE(He().Model().isOn());
  EXPECT_THAT(game.Signals("RestaurantInspectorAnalyticsEvent"), testing::IsEmpty());
}

TEST_F(Inspection, AsksForNothingThatThePlayerCannotPay) {
  // Takes back what SetUp gave, so nothing he could ask for is affordable.
  game.Get<EconomyContextAccessor>().Get("DT").RemoveCurrency(game.Balance("DT"));
  game.Do("console send-inspector");
  game.Do("run 1");
  EXPECT_FALSE(He().Model().isOn());
}

TEST_F(Inspection, ComesOnceAnHourHoweverOftenTheGameIsOpened) {
  Fine();
  game.Tap("Fine/Pay");
  game.Do("run 2");
  // Seconds away before each start. With 62 seconds of play each time, the second check comes some
  // 3124 seconds after the fine and the third some 3786, on either side of an hour.
  for (auto [away, comes] : {std::pair(0, false), {3000, false}, {600, true}}) {
    RestartUngreeted(game, away);
    HoldBackRewards(game);
    game.Do("run 62");
    EXPECT_EQ(He().Model().isOn(), comes) << away;
  }
}

TEST_F(Inspection, AFineOutlastsOtherScreensAndARestartAndIsPaidOnce) {
  Warn();
  // Closing the warning does not stop the time; the button on the left opens it again.
  game.Tap("Inspector/Panel/Close");
  game.Tap("Left/Inspector");
  ASSERT_TRUE(Within(65, [&] { return !Rules().IsInspecting(); }));
  // Sent at once, before the first second has passed, so the fine must still stand.
  game.Do("tap Fine/Pay");
  zeph::BigNum fine = Rules().Fine.Amount();
  ASSERT_GT(fine, 0) << "taps of the first second do nothing";
  game.Do("open Menu");
  game.Do("run 1");
  game.Get<IUICanvasManager>().CloseAllCanvases(true);
  game.Do("run 1");
  EXPECT_TRUE(IsOpen());

  game.Do("console add-currency SC 5000");
  RestartUngreeted(game, 0);
  // The new session does not keep this from SetUp.
  game.Get<CustomerSpawnLoopSystem>().SetSpawnerState(false);
  ASSERT_TRUE(Within(20, [&] {
    // A reward for a new level would cover the fine, so it is closed whenever it appears.
    if (IsOpen("LevelUpReward")) game.Get<IUICanvasManager>().CloseAllCanvases(true);
    return IsOpen();
  }));
  game.Do("run 1.2");
  zeph::BigNum before = game.Balance("SC");
  // Two taps on the same spot, of which only one may pay.
  game.Do("tap 540 200");
  game.Tap("540 200");
  EXPECT_FALSE(IsOpen());
  // Adding 0.5 before the cut to a whole number rounds to the nearest, so 119.6 and 120.2 both
  // count as 120.
  EXPECT_EQ((before - game.Balance("SC") + 0.5).ToInt(), (fine + 0.5).ToInt());
}

TEST_F(Inspection, AFineIsWaivedForAWatchedAdvertisementOnly) {
  Fine();
  // An advertisement that cannot be shown must leave the fine as it is.
  game.Do(R"(ads {"failsToShow": true})");
  game.Tap("Fine/Watch");
  EXPECT_GT(Rules().Fine.Amount(), 0);
  game.Do(R"(ads {"failsToShow": false})");
  game.Do("run 10");
  zeph::BigNum before = game.Balance("SC");
  game.Tap("Fine/Watch");
  game.Do("run 6");
  game.Tap("advertisement/Top/Close");
  game.Do("run 0.5");
  EXPECT_EQ(Rules().Fine.Amount(), 0);
  game.Tap("Skipped/Done");
  EXPECT_EQ(game.Balance("SC"), before);
  EXPECT_TRUE(Leaves());
  EXPECT_FALSE(IsOpen());
}

TEST_F(Inspection, TheShopIsOfferedUntilThereIsATicket) {
  game.Get<EconomyContextAccessor>().Get("BT").RemoveCurrency(game.Balance("BT"));
  Fine();
  game.Tap("Fine/Shop");
  EXPECT_TRUE(IsOpen("Shop") && IsOpen());
  // Given while the shop is open: on its closing the fine must offer the ticket where it offered
  // the shop. One of the two tickets is used.
  game.Do("console add-currency BT 2");
  game.Tap("Shop/Panel/Close");
  game.Tap("Fine/Ticket");
  EXPECT_EQ(game.Balance("BT"), 1);
  EXPECT_EQ(Rules().Fine.Amount(), 0);
}

TEST_F(Inspection, VisitsTheLaterWorldsAndAnswersATap) {
  for (const std::string& world : OwnWorlds().later) {
    SCOPED_TRACE(world);
    EnterWorld(game, world);
    // The framework calls this once per test, but each world needs its own level and currency.
    SetUp();
    while (game.Get<LevelAccessor>().Level() < 3) game.Do("console add-experience 10");
    Warn();
    game.Tap("Inspector/Panel/Close");
    // Puts him at a known place in the dining room, where the tap can reach him.
    He().GetMovement().TeleportToLocation(*He().object().parent()->find("Dining/3"));
    game.Do("run 0.1");
    game.Tap("inspector/Model");
    EXPECT_TRUE(IsOpen());
  }
}

TEST_F(Inspection, ReachesEachOfHisPlacesInTheFullRestaurant) {
  BuyEverything(game.driver().world());
  game.Restart();
  game.Do("run 1");
  // Keeps the inspection from steering him while the test moves him.
  Rules().SetFreezeInspection(true);
  for (const char* zone : {"Dining", "Production"})
    for (auto& point : He().object().parent()->find(zone)->children()) {
      // Each walk begins where the last one ended, so the ways between the places are tried as
      // well.
      Task<> walk = He().GetMovement().MoveToLocation(point.get(), PlainMove{});
      EXPECT_TRUE(Within(30, [&] { return walk.isDone(); })) << point->path();
    }
}

}  // namespace
