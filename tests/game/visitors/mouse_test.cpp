/*
 * Checks the mouse that runs through the restaurant: which points its paths give, when it comes
 * and how a catch leads to a reward. The path tests use MousePaths alone with a seeded Random,
 * while the others run a whole game, send the mouse by console or wait for it, click it and choose
 * in the canvas that opens. The course of an outing is read from the State numbers of its signals:
 * 0, 1, 2 when it is caught and the reward taken, 0, 4 when it escapes.
 */
#include <set>

#include <gmock/gmock.h>

#include "engine/scene/object.hpp"
#include "game/agents/movement.hpp"
#include "game/economy/service/customer_spawn_loop_system.hpp"
#include "game/economy/visitors/inspector_accessor.hpp"
#include "game/economy/visitors/restaurant_mouse_data_accessor.hpp"
#include "game/visitors/restaurant_mouse.hpp"
#include "game/visitors/restaurant_mouse_path_manager.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/json.hpp"
#include "kernel/signals.hpp"
#include "support/bought_restaurant.hpp"
#include "support/popups.hpp"
#include "support/worlds.hpp"

using namespace ladle;
using namespace ladle::world;
using testing::ElementsAre;

namespace {

TEST(MousePaths, PassOverWhatIsTooNearAndEndTheirSearch) {
  Random random(1);
  // The first two points lie only 0.05 apart, less than the 0.1 asked for below, and the second
  // path is empty, so the search has to step over both.
  MousePaths paths({{{0, 0, 0}, {0.05f, 0, 0}}, {}, {{0, 0, 0}, {5, 0, 0}}}, false, random);
  for (glm::vec3 last = paths.Next(), next; random.index(100) > 0; last = next)
    ASSERT_GE(glm::distance(next = paths.Next(), last), 0.1f);

  // No other point is far enough away here, so the search must give up and return the same place
  // instead of going on for ever.
  MousePaths onePlace({{{1, 0, 0}}}, false, random);
  EXPECT_EQ(onePlace.Next(), onePlace.Next());
}

TEST(MousePaths, ThatLoopKeepToTheirPath) {
  Random random(1);
  // Each path has a z of its own, so z alone tells which path a point came from.
  MousePaths paths({{{0, 0, 1}, {1, 0, 1}}, {{0, 0, 2}, {1, 0, 2}}}, true, random);
  float first = paths.Next().z;
  for (int i = 0; i < 6; ++i) EXPECT_EQ(paths.Next().z, first);
  paths.ChangePath();
  EXPECT_NE(paths.Next().z, first);
}

struct Mouse : testing::Test {
  RunningGame game{{.tutorials = Tutorials::Off}};

  void SetUp() override {
    HoldBackRewards(game);
    game.Get<InspectorAccessor>().SetFreezeInspection(true);
    game.Get<CustomerSpawnLoopSystem>().SetSpawnerState(false);
    game.Do("signals");
  }
  Object& Body() { return *game.Get<RestaurantMousePathManager>().object().find("Mouse"); }
  RestaurantMouse& It() { return *Body().get<RestaurantMouse>(); }
  bool IsOffered() { return game.Get<IUICanvasManager>().IsCanvasOpen("RestaurantMouse"); }
  // Reading takes the signals away: once 0, 1, 2 has been seen, the next call tells only what came
  // after. SetUp reads them off for the same reason, so a test starts with an empty list.
  std::vector<int> Steps() {
    std::vector<int> steps;
    for (auto& signal : game.Signals("RatCatchEvent")) steps.push_back(int(signal["State"].number()));
    return steps;
  }
  // A click does nothing while the mouse still grows, so 0.6 seconds pass before it. The canvas
  // opens only some time after the catch, hence the 1.2 seconds.
  void Catch() {
    game.Do("console send-mouse");
    game.Do("run 0.6");
    It().OnClick();
    game.Do("run 1.2");
    ASSERT_TRUE(IsOffered());
  }
};

TEST_F(Mouse, ComesByItselfAndIsCaughtOnceHoweverOftenItIsTapped) {
  const auto& world = game.driver().world().Data();
  // The plain reward is 20000 here, and ten times that is 200000, so each dish below this price is
  // unlocked beforehand.
  for (auto& dish : world.EconomicData->recipes)  // it stays away until the next costs ten times what it brings
    if (dish.unlockPrice.Amount() < 200'000)
      world.StateData->persistentRecipeData.Find(dish.identifier)->isUnlocked = true;
  game.Do("run 30");
  game.Get<SignalBus>().fire(EnableMouseEvent{});  // as when its tutorial is completed again
  // With the 30 seconds above this makes 298, and the mouse comes within the next 4. The second
  // event has neither brought it sooner nor begun the wait anew.
  game.Do("run 268");
  EXPECT_FALSE(Body().isOn()) << "whoever comes often does not see more of it";
  for (int i = 0; i < 40 && !Body().isOn(); ++i) game.Do("run 0.1");
  It().OnClick();  // it still grows
  game.Do("run 0.6");
  Body().get<Movement>()->TeleportToLocation({-1.5f, 0, -0.4f});
  game.Do("tap Mice/Mouse");
  It().OnClick();
  EXPECT_FALSE(IsOffered());
  game.Do("run 1.2");
  zeph::BigNum before = game.Balance("SC");
  game.Tap("Body/Collect");
  EXPECT_EQ(game.Balance("SC"), before + 20000);
  // The wait starts over after the catch: after 295 seconds only the finished outing is on record,
  // and 4 more bring the 0 of the next.
  game.Do("run 295");
  EXPECT_THAT(Steps(), ElementsAre(0, 1, 2));
  game.Do("run 4");
  EXPECT_THAT(Steps(), ElementsAre(0));
}

TEST_F(Mouse, StaysAwayWhileItsRewardWouldBuyTheNextDishes) {
  // Longer than the 302 seconds within which the mouse comes in the test above, where the cheap
  // dishes are unlocked.
  game.Do("run 310");
  EXPECT_THAT(Steps(), testing::IsEmpty());
}

TEST_F(Mouse, OnlyThePlainRewardChangesTheCurrencyAndNoneIsLost) {
  zeph::BigNum coins = game.Balance("SC"), gems = game.Balance("HC");
  game.Do("console add-currency BT 1");
  zeph::BigNum tickets = game.Balance("BT");
  Catch();
  game.Tap("Body/Ticket");
  Catch();
  game.Tap("Body/Watch");
  game.Do("run 6");
  game.Tap("advertisement/Top/Close");
  // Ticket and advertisement together bring 80000, as much as four plain rewards of 20000. The
  // second was still paid in SC, so the ticket did not move the reward on to gems.
  EXPECT_EQ(game.Balance("SC"), coins + 80000);
  EXPECT_EQ(game.Balance("BT"), tickets - 1);

  Catch();
  game.Do("open Menu");  // it has to give way
  game.Get<IUICanvasManager>().CloseAllCanvases(true);
  // Closing the canvas without a choice pays the plain 20000, and that moves the currency on: the
  // next catch brings 5 HC.
  EXPECT_EQ(game.Balance("SC"), coins + 100000);
  Catch();
  game.Tap("RestaurantMouse/Panel/Close");
  EXPECT_EQ(game.Balance("HC"), gems + 5);
}

TEST_F(Mouse, ARewardThatWasNotChosenIsOfferedAgainAndPaidOnce) {
  auto comeBack = [&] {
    RestartUngreeted(game, 0);
    game.Do("run 4");
  };
  zeph::BigNum gems = game.Balance("HC");
  Catch();
  game.Tap("Body/Collect");  // the next one drops gems
  Catch();
  comeBack();
  ASSERT_TRUE(IsOffered());
  game.Tap("Body/Collect");
  // The second restart shows that a reward once taken is neither offered nor paid again; the gems
  // stay at 5 more.
  comeBack();
  EXPECT_FALSE(IsOffered());
  EXPECT_EQ(game.Balance("HC"), gems + 5);
}

TEST_F(Mouse, IsCaughtInTheLaterWorlds) {
  for (const std::string& world : OwnWorlds().later) {
    EnterWorld(game, world);
    // Called by hand, because the fixture's own call came before the change of world.
    SetUp();
    Catch();
    game.Tap("Body/Collect");
    EXPECT_THAT(Steps(), ElementsAre(0, 1, 2)) << world;
  }
}

TEST_F(Mouse, CaughtAtRestItRunsNoMore) {
  Object& waypoint = *Body().parent()->find("Waypoint");
  game.Do("console send-mouse");
  game.Do("run 0.6");
  // The waypoint marks where the mouse is heading. Once the mouse has come within 0.3 of it and
  // paused, a catch must keep the waypoint where it is, or the mouse would set off again during
  // the 5 seconds.
  glm::vec3 goal = waypoint.position();
  for (int i = 0; i < 100 && glm::distance(Body().position(), goal) > 0.3f; ++i) game.Do("run 0.1");
  game.Do("run 0.7");
  It().OnClick();
  game.Do("run 5");
  EXPECT_EQ(waypoint.position(), goal);
}

TEST_F(Mouse, IsSafeInTheStreet) {
  game.Do("console send-mouse");
  game.Do("run 0.6");
  Body().get<Movement>()->TeleportToLocation({9, 0, -20});
  game.Do("run 0.1");
  EXPECT_FALSE(It().IsTouchable());
  game.Do("run 8");
  EXPECT_TRUE(It().IsTouchable());
}

TEST_F(Mouse, KeepsMovingInTheFullRestaurantAndEscapesToItsHole) {
  BuyEverything(game.driver().world());
  game.Restart();
  SetUp();
  game.Do("run 0.1");
  Object& waypoint = *Body().parent()->find("Waypoint");
  for (int outing = 0; outing < 3; ++outing) {
    game.Do("console send-mouse");
    for (int look = 0; look < 4; ++look) {
      std::set<float> places;
      for (int second = 0; second < 10; ++second) {
        game.Do("run 1");
        // Folds x and z into one number, so that a set can count the different goals. A single
        // value in ten seconds means that the mouse is stuck on its way to that goal.
        places.insert(waypoint.position().x + 100 * waypoint.position().z);
      }
      EXPECT_GT(places.size(), 1u) << "it cannot reach " << waypoint.position().x << ", " << waypoint.position().z;
    }
    game.Do("run 12");
    EXPECT_THAT(Steps(), ElementsAre(0, 4));
  }
  EXPECT_FALSE(IsOffered());
}

}  // namespace
