/*
 * Plays the running game with the fixed missions and watches the two notices a player gets outside
 * the mission list: toasts about progress and the mark on the missions button. Progress comes from
 * signals fired straight at the bus or from console commands, and each look follows a "run" that
 * lets time pass.
 */
#include <gmock/gmock.h>

#include "foundation/scenes/registrator.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/signals.hpp"
#include "own_missions.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using namespace ladle::world;

// Six skipped missions make the third group active, whose goals include 60 tables and 60 cheese. A
// step is a tenth of the goal, here 6.
TEST(MissionToasts, TakeTheHighestFreePlaceAndComeInSteps) {
  const MissionContent content;
  RunningGame game({.content = {content.path()}, .tutorials = Tutorials::Off});
  game.Do("console skip-missions 6");
  game.Do("run 0.2");
  auto& signals = game.Get<SignalBus>();
  auto use = [&](int cheese) { signals.fire(ProductUsedEvent{{"cheese", cheese}}); };
  auto after = [&](const char* seconds) {
    game.Do(std::string("run ") + seconds);
    std::string shown;
    // One entry per place from the top, cut to five characters, or "-" for an empty place.
    for (std::string toast : {"MissionToasts/0", "MissionToasts/1"})
      shown += game.Shows(toast) ? game.Text(toast).substr(0, 5) + "," : "-,";
    return shown;
  };
  use(5);
  EXPECT_EQ(after("0.5"), "-,-,") << "less than a tenth of 60";
  use(1);
  EXPECT_EQ(after("1.5"), "Use 6,-,");
  for (int table = 0; table < 6; ++table) signals.fire(TableServedEvent{2, 0});
  // The seventh cheese is no new step and does not prolong the first toast, which is gone 1.7
  // seconds later while the younger one keeps its lower place.
  use(1);
  EXPECT_EQ(after("0.5"), "Use 6,Serve,");
  EXPECT_EQ(after("1.2"), "-,Serve,");
  // This makes 67 of 60, so the goal is reached, and the toast takes the upper place, which is
  // free again.
  use(60);
  EXPECT_EQ(after("0.6"), "Use 6,Serve,");
  EXPECT_TRUE(game.Shows("MissionToasts/0/Done"));
  game.Do("tap MissionToasts/0");  // and not what lies behind it
  EXPECT_THAT(game.TakeFaults(), testing::IsEmpty());
  signals.fire(OnUIScreenOpened{"Missions"});
  EXPECT_EQ(after("0.1"), "-,-,");
}

TEST(MissionBadge, CallsWhileAWholeGroupCanBeClaimed) {
  const MissionContent content;
  RunningGame game({.content = {content.path()}, .tutorials = Tutorials::Off});
  game.Do("run 0.1");
  auto calls = [&](const std::string& operation) {
    game.Do("console " + operation);
    game.Do("run 0.3");
    return zeph::Registrator::Get("MissionsButton")->object().find("Face/Badge/Mark")->isOn();
  };
  EXPECT_FALSE(calls("skip-missions 2"));
  EXPECT_TRUE(calls("reach-mission 2"));
  EXPECT_TRUE(calls("claim-mission 2"));
  EXPECT_FALSE(calls("claim-mission-group"));
  // Three missions have been claimed by now, so 26 more leave just one of the 30, in slot 0.
  calls("skip-missions 26");
  EXPECT_TRUE(calls("reach-mission 0"));
  EXPECT_FALSE(calls("claim-mission 0")) << "nothing is left";
}
