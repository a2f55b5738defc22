/*
 * Drives a whole running game through console commands and simulated time to check when the hired
 * manager appears, reacts and goes. Her state is read from the scene after each stretch of time,
 * so the expectations depend on how much game time has already run. Guests are imitated by firing
 * their reaction signal on the bus.
 */
#include <gmock/gmock.h>

#include "engine/scene/camera.hpp"
#include "engine/scene/scene.hpp"
#include "game/agents/movement.hpp"
#include "game/visitors/restaurant_manager.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/signals.hpp"
#include "support/bought_restaurant.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using namespace ladle::world;

namespace {

struct HiredManager : testing::Test {
  RunningGame game{{.tutorials = Tutorials::Off}};

  // Looked up at each call, so no reference from before a restart is kept.
  RestaurantManager& She() { return *game.Get<Camera>().scene().get<RestaurantManager>(); }
  bool IsSeen() { return She().object().find("Model")->isOn(); }
  bool Becomes(ManagerState state, int seconds) {
    // Looks every quarter second and stops at once when the state is reached; 30 seconds allow up
    // to 120 steps.
    for (int i = 0; i < seconds * 4 && She().State() != state; ++i) game.Do("run 0.25");
    return She().State() == state;
  }
  void GuestLeaves(bool isHappy) { game.Get<SignalBus>().fire(CustomerReactionEvent(isHappy, nullptr)); }
};

TEST_F(HiredManager, ComesAgainAfterARestartAndLeavesWhenHerTimeIsOver) {
  game.Do("run 1");
  EXPECT_FALSE(IsSeen());
  game.Do("console hire-manager 1 8");
  game.Restart(20);
  game.Do("run 1");
  EXPECT_TRUE(IsSeen());
  EXPECT_TRUE(Becomes(ManagerState::Roaming, 30));
  EXPECT_TRUE(Becomes(ManagerState::Leaving, 40));
  EXPECT_TRUE(Becomes(ManagerState::Absent, 40));
  EXPECT_FALSE(IsSeen());
}

TEST_F(HiredManager, ReactsToOneGuestAndThenRests) {
  game.Do("console hire-manager 60 8");
  game.Do("run 1");
  GuestLeaves(true);
  EXPECT_EQ(She().State(), ManagerState::Arriving);
  ASSERT_TRUE(Becomes(ManagerState::Roaming, 30));
  GuestLeaves(false);
  EXPECT_EQ(She().State(), ManagerState::Angry);
  ASSERT_TRUE(Becomes(ManagerState::Roaming, 15));
  // The rest lasts about ten seconds from her roaming again: a guest after 9 is ignored, one 1.1
  // seconds later is greeted. The ignored guest does not begin the rest anew.
  game.Do("run 9");
  GuestLeaves(true);
  EXPECT_EQ(She().State(), ManagerState::Roaming);
  game.Do("run 1.1");
  GuestLeaves(true);
  EXPECT_EQ(She().State(), ManagerState::Waving);

  game.Tap("supervisor/Model");
  EXPECT_TRUE(game.Get<IUICanvasManager>().IsCanvasOpen("Manager"));
}

TEST_F(HiredManager, HeedsADismissalOnHerWayInAndTurnsRoundOnHerWayOut) {
  game.Do("console hire-manager 60 8");
  game.Do("run 8");
  She().StopSupervising();
  EXPECT_TRUE(Becomes(ManagerState::Absent, 50));

  She().StartSupervising();
  ASSERT_TRUE(Becomes(ManagerState::Roaming, 30));
  She().StopSupervising();
  game.Do("run 12");
  ASSERT_EQ(She().State(), ManagerState::Leaving);
  She().StartSupervising();
  // This call is meant to run out: had she gone on leaving, one of the looks within 25 seconds
  // would find her absent.
  EXPECT_FALSE(Becomes(ManagerState::Absent, 25));
  EXPECT_TRUE(IsSeen());
}

TEST_F(HiredManager, ReachesEachOfHerPlacesBetweenAllTables) {
  BuyEverything(game.driver().world());
  game.Restart();
  game.Do("run 1");
  for (auto& point : She().object().parent()->find("Points")->children()) {
    Task<> walk = She().GetMovement().MoveToLocation(point.get(), PlainMove{});
    for (int i = 0; i < 30 && !walk.isDone(); ++i) game.Do("run 1");
    EXPECT_TRUE(walk.isDone()) << point->name();
  }
}

}  // namespace
