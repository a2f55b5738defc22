// However the player leaves, the same time away gives him the same.
#include <gmock/gmock.h>

#include "app/host/host.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/economy/boosts/revenue_boost.hpp"
#include "game/universe/world_manager.hpp"
#include "kernel/clock.hpp"
#include "kernel/text.hpp"
#include "support/running_game.hpp"
#include "support/second_world.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;

namespace {

using Leave = std::function<void(RunningGame&, const std::string& seconds)>;

void Do(RunningGame& game, std::initializer_list<std::string> commands) {
  for (const std::string& command : commands) game.Do(command);
}

// Each way has to end with the game running in the first world again, since the coins and timers
// are read right after it. The map is sorted by name, so "closes the game" comes first and sets
// the values that the others are measured against.
const std::map<std::string, Leave> ways{
    {"closes the game", [](auto& game, auto& time) { game.Do("away " + time); }},
    {"puts it away", [](auto& game, auto& time) { game.Do("put-away " + time); }},
    {"shuts the lid", [](auto& game, auto& time) { game.Do("sleep " + time); }},
    {"minimises it, then shuts the lid", [](auto& game, auto& time) { Do(game, {"minimise", "sleep " + time}); }},
    {"minimises it and closes it", [](auto& game, auto& time) { Do(game, {"minimise", "away " + time}); }},
    {"puts it away, and closes it on his return",
     [](auto& game, auto& time) {
       // The host is never told to resume: the time passes while the game is paused, and the
       // restart comes straight out of the pause.
       game.driver().host().pause(true);
       game.driver().clock().sleep(std::chrono::seconds(*fromText<int>(time)));
       game.Restart();
     }},
    {"sleeps, and closes it before the next frame",
     [](auto& game, auto& time) {
       // No frame runs between the sleep and the restart, so the game cannot deal with the absence
       // before it is closed.
       game.driver().clock().sleep(std::chrono::seconds(*fromText<int>(time)));
       game.Restart();
     }},
    {"travels on",
     [](auto& game, auto& time) {
       // The absence is spent in the other world. The three runs add 6 seconds to it, which the
       // tolerance of 15 has to cover.
       Do(game, {"console switch-world ItalyWorld", "run 2", "sleep " + time, "run 2"});
       Do(game, {"console switch-world USWorld", "run 2"});
     }},
};

/// What he finds: coins, and the seconds that are left of each timer.
std::map<std::string, double> Found(RunningGame& game) {
  std::map<std::string, double> found{{"coins", game.Balance("SC").ToFloat()}};
  const JsonNode timers = game.Do("console timers");
  for (const JsonNode& line : timers["lines"].items()) {
    // A line begins with the timer's name and its whole seconds, so "1@3 300" becomes 300 under
    // "1@3".
    const auto words = split(line.text(), ' ');
    found[std::string(words.at(0))] = double(*fromText<int>(words.at(1)));
  }
  return found;
}

}  // namespace

TEST(Leaving, TheSameTimeAwayGivesTheSameHoweverHeLeft) {
  SecondWorld content;
  // The manager was hired in an earlier session. One table is ready within the absence, and one is not.
  const std::vector<std::string> everything{"console double-revenue 10", "console hire-manager 240 5", "away 1",
                                            "console start-timer 1@3 300", "console start-timer 2@3 90000"};
  // The boost lasts ten minutes, so 360 seconds end within it and 36000 go far beyond it.
  const std::vector<std::pair<std::string, std::vector<std::string>>> cases{{"360", everything}, {"36000", everything}};
  for (auto& [time, running] : cases) {
    std::map<std::string, double> first;
    for (auto& [name, leave] : ways) {
      SCOPED_TRACE("he " + name + " for " + time + " seconds");
      RunningGame game({.content = {content.path()}, .tutorials = Tutorials::Off});
      game.Do("run 1");
      for (const std::string& command : running) game.Do(command);
      game.Do("run 2");
      leave(game, time);
      game.Do("run 3");
      const auto found = Found(game);
      if (first.empty()) first = found;
      // The loop below sees only the timers that this way left, and a name missing from the first
      // map would read as 0. The equal size catches a timer that one way lost or kept alone.
      EXPECT_EQ(found.size(), first.size());
      for (auto& [what, value] : found) EXPECT_NEAR(value, first[what], 15) << what;
    }
  }
}

TEST(Leaving, AKilledGameGivesAsMuchAsAClosedOne) {
  TemporaryFolder data, killed;
  std::map<std::string, double> expected;
  {
    RunningGame game({.data = data.path()});
    Do(game, {"run 1", "console double-revenue 10", "console hire-manager 240 5", "console start-timer 2@3 90000"});
    game.Do("run 40");
    // Copied while the game still runs, so the copy holds what was on disk at that moment, without
    // anything that an orderly closing would write.
    std::filesystem::copy(data.path(), killed.path(), std::filesystem::copy_options::recursive);
    const Utc back = game.Get<Clock>().utc() + std::chrono::hours(10);
    // Ten hours are the 36000 seconds that the other game is away. The clock kept in the copy is
    // moved on by as much, so both come back at the same time.
    killed.write("driver-clock", std::to_string(back.time_since_epoch().count()));
    Do(game, {"away 36000", "run 3"});
    expected = Found(game);
  }
  // The first game has ended with its block, and this one knows nothing but the copied folder.
  RunningGame game({.data = killed.path()});
  game.Do("run 3");
  auto found = Found(game);
  for (auto& [what, value] : expected) EXPECT_NEAR(found[what], value, 15) << what;
}

// During 290 seconds away the coins, the boost and the hired manager stand still, while the
// table's timer goes on by the clock and loses the full 290.
TEST(Leaving, AShortPauseStopsTheRestaurantAndWhatWasPaidFor) {
  for (const std::string way : {"put-away", "sleep"}) {
    RunningGame game;
    Do(game, {"run 1", "console double-revenue 10", "console hire-manager 240 5", "console start-timer 1@3 3000"});
    const auto before = Found(game);
    Do(game, {way + " 290", "run 1"});
    const auto after = Found(game);
    for (auto* what : {"coins", "REVENUE", "USWorld_QuorManager"})
      EXPECT_NEAR(after.at(what), before.at(what), 2) << way << " " << what;
    EXPECT_NEAR(after.at("1@3"), before.at("1@3") - 290, 2) << "what he waits for comes at its hour";
  }
}

TEST(Leaving, WhatDoubledCoinsElsewhereDoublesNoMoreThanItsOwnTimeAtHome) {
  SecondWorld content;
  std::vector<double> coins;
  // The "run 1" stands in for the boost, so that the two games differ in nothing else.
  for (auto* boost : {"run 1", "console double-revenue 30"}) {
    RunningGame game({.content = {content.path()}, .tutorials = Tutorials::Off});
    Do(game,
       {"run 1", "console switch-world ItalyWorld", "run 2", "sleep 1800", "run 2", boost, "sleep 3600", "run 2"});
    Do(game, {"console switch-world USWorld", "run 2"});
    // The 200 coins he starts with are taken off, so that the ratio compares earnings alone.
    coins.push_back(game.Balance("SC").ToFloat() - 200);
  }
  // Away from home he spends 1800 seconds without the boost and 3600 with it, of which 1800 are
  // doubled: 7200 against 5400 is 4/3.
  EXPECT_NEAR(coins.at(1) / coins.at(0), 4. / 3, 0.05);  // half an hour of one and a half counts twice
}

TEST(Leaving, PausesElsewhereDoubleNothingMoreAtHome) {
  SecondWorld content;
  std::vector<double> coins;
  for (auto* boost : {"run 1", "console double-revenue 10"}) {
    RunningGame game({.content = {content.path()}, .tutorials = Tutorials::Off});
    Do(game, {"run 1", "console switch-world ItalyWorld", "run 2", boost});
    // Twelve pauses make 3480 seconds, nearly an hour, but the short run after each keeps them
    // from becoming one long absence. None of them uses up the boost, so none may earn double
    // either.
    for (int i = 0; i < 12; ++i) Do(game, {"sleep 290", "run 0.1"});
    Do(game, {"console switch-world USWorld", "run 2"});
    coins.push_back(game.Balance("SC").ToFloat() - 200);
  }
  EXPECT_NEAR(coins.at(1) / coins.at(0), 1, 0.02);  // the ten minutes have hardly begun
}

TEST(Leaving, AClockThatIsSetOnAndBackChangesNothing) {
  std::vector<std::map<std::string, double>> found;
  for (bool isSet : {false, true}) {
    RunningGame game;
    Do(game, {"run 1", "console double-revenue 60", "console start-timer 1@3 30000"});
    const Utc now = game.Get<Clock>().utc();
    for (int i = 0; i < 3; ++i) {
      // If the jump counted, 18000 seconds would go off the timer of 30000, and the hour of double
      // revenue would be over. Both are long enough to be still there for the comparison.
      if (isSet) game.driver().setClock(now + std::chrono::hours(5));
      game.Do("put-away 10");
      if (isSet) game.driver().setClock(now);
      game.Do("put-away 10");
    }
    found.push_back(Found(game));
  }
  for (auto& [what, value] : found.at(0)) EXPECT_NEAR(value, found.at(1)[what], 2) << what;
}
