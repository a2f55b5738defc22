/*
 * Follows the count of served guests from the event to the profile, the save of each world and the
 * map, and checks the name that a new player gets. Guests are added by firing the event for a
 * served table, so a test can reach an exact total without waiting for customers. The profile's
 * score runs on through all worlds, while the state of a world counts its own guests.
 */
#include <gmock/gmock.h>

#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/leaderboard/leaderboard_accessor.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "services/online/authentication.hpp"
#include "services/online/player_id.hpp"
#include "support/popups.hpp"

namespace ladle::world {
namespace {

using namespace testing;

struct Score : Test {
  const PersistentLeaderboardData& Profile() { return game.Get<LeaderboardAccessor>().LeaderboardData(); }
  void Serve(int guests) { game.Get<SignalBus>().fire(TableServedEvent{guests, 0}); }
  // Closes what opens on arrival in two rounds, since closing the first canvases can let others
  // come up. The last run lets the closing finish.
  void Arrive() {
    for (const char* seconds : {"run 3", "run 0.5"}) {
      game.Do(seconds);
      game.Get<IUICanvasManager>().CloseAllCanvases(true);
    }
    game.Do("run 0.5");
  }
  void OpenMap() {
    game.Tap("Buttons/Worlds");
    game.Do("run 4");
  }

  RunningGame game{{.tutorials = Tutorials::Off}};
};

TEST_F(Score, TheMapCountsTheGuestsOfEachWorldAndOfAllAcrossARestart) {
  for (int second = 0; second < 120 && Profile().score == 0; ++second) game.Do("run 1");
  ASSERT_GT(Profile().score, 0) << "the first guests have eaten";
  // Tops the score up to exactly 700, however many guests have eaten by now.
  Serve(700 - Profile().score);
  game.Restart();
  OpenMap();
  EXPECT_EQ(game.Text("Counter/Text"), "Total guests served: 700");
  EXPECT_EQ(game.Text("USWorld/Stage/Icon/Panel/Here/Guests/Text"), "700");

  HoldBackRewards(game);
  game.Do("console skip-missions 12");
  EXPECT_EQ(Profile().worldId, "ItalyWorld");
  game.Do("console switch-world ItalyWorld");
  Arrive();
  // Read after the journey, so guests who were served at home after the 700 are included. The 4
  // that follow belong to Italy alone.
  const int atHome = Profile().score;
  Serve(4);
  EXPECT_EQ(game.Get<const PersistentStateData>().score, 4);
  game.Restart();
  Arrive();
  OpenMap();
  EXPECT_EQ(game.Text("Counter/Text"), "Total guests served: " + toText(atHome + 4));
  EXPECT_EQ(game.Text("ItalyWorld/Stage/Icon/Panel/Here/Guests/Text"), "4");
  // Scrolls the map until the first world can be read and tapped.
  game.Do("drag 540 600 540 1200 0.5");
  game.Do("run 1");
  EXPECT_EQ(game.Text("USWorld/Stage/Icon/Panel/Left/Guests/Text"), toText(atHome));
  game.Tap("USWorld/Stage/Icon/Button");
  EXPECT_EQ(game.Text("GoPopup/Panel/Body/Served/Value"), toText(atHome));
}

TEST_F(Score, StopsAtTheLargestNumberAndNeverFalls) {
  Serve(-3);
  EXPECT_EQ(Profile().score, 0);
  // Two such tables make 4,000,000,000, more than the 2,147,483,647 that an int holds, so both
  // counts must stop there instead of wrapping round.
  Serve(2'000'000'000);
  Serve(2'000'000'000);
  EXPECT_EQ(Profile().score, std::numeric_limits<int>::max());
  EXPECT_EQ(game.Get<const PersistentStateData>().score, std::numeric_limits<int>::max());
}

TEST(ChefsName, ComesFromTheDevicesIdUntilThePlayerIsSignedIn) {
  // Without a network there is no signed-in user, and the name takes six characters of the
  // device's id. After a restart with a network it takes them from the user's id.
  RunningGame game({.atStart = {"network off"}});
  auto name = [&] { return game.Get<LeaderboardAccessor>().LeaderboardData().name; };
  EXPECT_EQ(name(), "chef_" + game.Get<zeph::IZephIDManager>().ZephID().substr(0, 6));
  game.Do("at-start");
  game.Restart();
  EXPECT_EQ(name(), "chef_" + game.Get<zeph::IAuthenticationManager>().GetActiveUser()->userId.substr(0, 6));
}

}  // namespace
}  // namespace ladle::world
