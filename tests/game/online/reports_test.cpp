/*
 * Plays the game and compares what reaches the local analytics and attribution services with
 * expected lines. Reports turns each analytics record into one line of text and remembers how far
 * it has read, so every check sees only what came after the one before. Milestones instead counts
 * attribution records from the beginning. The tests cover the order of session and world reports,
 * the fields that each signal fills, and reports that arise while a world is still starting.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/assets/asset_folders.hpp"
#include "foundation/advertising/ad_events.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/session_info.hpp"
#include "game/online/analytics_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "services/analytics/local_analytics.hpp"
#include "services/analytics/local_attribution.hpp"
#include "services/online/attribution.hpp"
#include "support/running_game.hpp"

namespace ladle::world {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

/// Reads what the analytics service has got, as lines such as "First_Login content=null-USWorld".
class Reports {
 public:
  explicit Reports(RunningGame& game) : game_(game) {}

  /// Since it was last asked, those that have one of these words. Session and level are left out: all have them.
  std::vector<std::string> Take(std::initializer_list<std::string_view> words = {""}) {
    auto records = game_.Get<LocalAnalytics>().posted();
    std::vector<std::string> lines;
    // The position moves on past records that do not match as well, so a filtered call uses up the
    // others too, and a later call with different words will not find them.
    for (; read_ < records.size(); ++read_)
      if (std::string line = Line(records[read_]); containsAny(line, words)) lines.push_back(line);
    return lines;
  }

 private:
  static std::string Line(const JsonNode& record) {
    // A record without an event name is a user property and is written as name=value.
    if (record["event"].text().empty()) return record["property"].written() + "=" + record["value"].written();
    std::string line = record["event"].written();
    for (auto& value : record["parameters"].items())
      if (value.name() != "zeph_session_id" && value.name() != "level")
        line += " " + value.name() + "=" + value.written();
    return line;
  }

  RunningGame& game_;
  // Kept across a restart of the game: the first test expects the pause from before the restart
  // and the opening after it in one call.
  std::size_t read_ = 0;
};

// Looks for the token anywhere in the record's JSON and counts over all records, so the result
// grows and is not reset by reading.
int Milestones(RunningGame& game, const std::string& token) {
  auto records = game.Get<LocalAttribution>().posted();
  return int(std::ranges::count_if(records, [&](auto& record) { return containsAny(toJson(record), {token}); }));
}

TEST(Reports, TellTheFirstSessionFromLaterOnesAndFromOtherWorlds) {
  RunningGame game;
  Reports reports(game);
  auto sessions = [&] { return reports.Take({"OpenTime", "First_Login", "_World_", "zephInitial", "_Session_"}); };
  game.Do("run 1");
  const std::string version = game.Get<const SessionInfo>().DeterminedVersion();
  EXPECT_THAT(sessions(), ElementsAre("Progression_World_Open world_id=USWorld_1",
                                      StartsWith("Player_OpenTime_First time="), "zephInitialVersion=" + version,
                                      StartsWith("zephInitialVersionUnique="), "First_Login content=null-USWorld"));
  EXPECT_TRUE(game.Get<AnalyticsAccessor>().IsFirstSession());

  game.Do("put-away 2");
  game.Restart();
  game.Do("run 1");
  EXPECT_THAT(
      sessions(),
      ElementsAre("Progression_Session_Pause world_id=USWorld_1", "Progression_Session_Resume world_id=USWorld_1",
                  "Progression_Session_Pause world_id=USWorld_1", "Progression_World_Open world_id=USWorld_1",
                  StartsWith("Player_OpenTime_Rest time=")));
  EXPECT_FALSE(game.Get<AnalyticsAccessor>().IsFirstSession());
  EXPECT_EQ(game.Get<const PersistentUniverseStateData>().initialVersion, version);

  game.Do("console switch-world ItalyWorld");
  game.Do("run 10");
  EXPECT_THAT(sessions(),
              ElementsAre("Progression_World_Open world_id=ItalyWorld_1", "Progression_World_Close world_id=USWorld_1",
                          "Progression_World_Change world_id=ItalyWorld_1"));
  // USWorld was opened at the start and again after the restart, ItalyWorld once.
  EXPECT_EQ(Milestones(game, game.Get<zeph::IAttributionManager>().Tokens().worldOpen), 3);
}

TEST(Reports, CarryTheBalancesAndWhatEachSignalSays) {
  RunningGame game;
  Reports reports(game);
  game.Do("run 1");
  // Both balances are emptied first, so that the reports below show exactly 1500 as 1.5E+3 and 7
  // as 7E+0, whatever the game starts with.
  game.Do("console add-gold -" + game.Balance("SC").text());
  game.Do("console add-gem -" + game.Balance("HC").text());
  game.Do("console add-gold 1500");
  game.Do("console add-gem 7");
  // Throws away what the preparation has reported; otherwise the first check would find more than
  // its single line.
  reports.Take();
  // Fires one signal and expects exactly one line from it, so a second report for the same signal
  // fails as well.
  auto says = [&](const auto& signal, const std::string& line) {
    game.Get<SignalBus>().fire(signal);
    EXPECT_THAT(reports.Take(), ElementsAre(line));
  };

  says(LevelUpEvent{1, 2}, "Progression_Level_Up prog_id=USWorld_2");
  EXPECT_EQ(Milestones(game, game.Get<zeph::IAttributionManager>().Tokens().levelUp), 1);
  // The count joins two fields as 3-7, the signal's last and its second. The cost is rewritten
  // from 2e3 to 2E+3 with its currency kept.
  says(BoostStateChangeAnalyticsEvent{"Boost", 7, "2e3-SC", "cook", 1, 4, 3},
       "Boost world_id=USWorld player_SC=1.5E+3 player_HC=7E+0 boost_count=3-7 cost=2E+3-SC state=1 "
       "content=cook-USWorld screen_sequence_id=4");
  says(UICloseAnalyticsEvent{"Closed", "exit", "map", 4, 9},
       "Closed player_SC=1.5E+3 player_HC=7E+0 summary=map closed_type=exit screen_sequence_id=4 "
       "screen_open_time_interval=9");
  says(ShopOfferProgressionEvent("Starter", ShopOfferAnalyticsProgressionState::Click, 2, false, "5-USD", -1),
       "Progression_Shop_Offer world_id=USWorld identifier=Starter state=2 shop_product_type=2 price_type=1 "
       "cost=5-USD purchase_type=-1");
  // Without a network and with a value of 0 both parameters are left out, while the next signal
  // has both. The progression number gets the world's name in front.
  says(zeph::AdAnalyticsEvent{"Ad", "0", "unit", "", 0}, "Ad prog_id=USWorld_0 ad_unit_id=unit");
  says(zeph::AdAnalyticsEvent{"Ad", "0", "unit", "net", 0.5},
       "Ad prog_id=USWorld_0 ad_unit_id=unit network_name=net value=0.5");
  says(universe::UserTriedToOpenDebugCanvas{"Debug", false}, "Debug value=NotOpened");
}

TEST(Reports, HaveWhatHappenedWhileTheWorldBegan) {
  RunningGame game({.cloud = packedFolder() / "cloud", .build = BuildType::TestRelease, .locale = "ja"});
  Reports reports(game);
  game.Do("run 1");
  // The language is reported during the start, before the test runs its first second, and must
  // arrive exactly once. What follows "ja-" is left open.
  EXPECT_THAT(reports.Take({"Language"}), ElementsAre(HasSubstr("threshold=0 content=ja-")));

  game.Do("run 60");
  // The absence comes after a minute of play and has to lead to an offline earning report once the
  // world is back. Contains allows further reports of that kind beside it.
  game.Restart(3600);
  game.Do("run 3");
  EXPECT_THAT(reports.Take({"OfflineEarning"}), Contains(HasSubstr("state=0")));
}

}  // namespace
}  // namespace ladle::world
