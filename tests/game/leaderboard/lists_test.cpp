/*
 * Checks how a rank is estimated from a top list, and when the game fetches, keeps or refuses such
 * lists. The first test calls the estimate alone. The others put lists into the cloud that a whole
 * game reads, start or restart it over the same data folder, and ask the manager what it holds, so
 * a list has to lie in the cloud before the fetch that should find it.
 */
#include "engine/assets/asset_folders.hpp"
#include "engine/device/preferences.hpp"
#include "game/data/saves/user_document.hpp"
#include "game/leaderboard/rank_estimate.hpp"
#include "support/finish.hpp"
#include "top_lists_fixture.hpp"

namespace ladle::world {
namespace {

using namespace testing;
using Lists = TopListsGame;

TEST(RankEstimate, PlacesAScoreInAListOrBelowIt) {
  struct Case {
    int chefs, previous, score, rank;
  };
  // A hundred chefs run from 1990 down to 1000, so 1950 ties with the fifth and takes rank 5.
  // Below the list the rank falls evenly towards 9999: half of the last score, 500, gives 5050. An
  // earlier rank of 8 holds at score 0, while an earlier 0 counts as none.
  for (Case one : {Case{100, 0, 0, 9999},
                   {100, 0, 250, 7525},
                   {100, 0, 500, 5050},
                   {100, 9999, 999, 110},
                   {100, 110, 1000, 100},
                   {100, 100, 1010, 99},
                   {100, 8, 1950, 5},
                   {100, 8, 0, 8},
                   {100, 0, 5000, 1},
                   {100, 0, -5, 9999},
                   {42, 0, 999, 43},
                   {0, 7, 0, 1}})
    EXPECT_EQ(zeph::EstimateRank(Chefs(one.chefs).list, one.score, one.previous), one.rank) << one.score;
}

TEST_F(Lists, ServeForADayFromTheDevice) {
  Publish(Chefs(3));
  RunningGame& game = Start();
  // Hours away add up over the calls: after 23 the stored three still serve, after 25 they are too
  // old, and without a network nothing replaces them.
  auto comeBack = [&](int hours) {
    game.Restart(hours * 3600);
    game.Do("run 0.5");
    return Manager().GlobalList().size();
  };
  Publish(Chefs(4));
  EXPECT_EQ(comeBack(23), 3u);
  game.Do("at-start network off");
  EXPECT_EQ(comeBack(2), 0u);
  game.Do("at-start");
  EXPECT_EQ(comeBack(0), 4u);
}

TEST_F(Lists, FromTheFutureAreFetchedAgain) {
  Publish(Chefs(3));
  Start();
  running.reset();
  Publish(Chefs(4));
  // The second run shares the data folder, so the first run's clock file goes before a start in
  // 2025, which makes the stored list later than now.
  std::filesystem::remove(data.path() / "driver-clock");
  Start({.now = Utc(std::chrono::sys_days(std::chrono::year(2025) / 1 / 1))});
  EXPECT_EQ(Manager().GlobalList().size(), 4u);
}

TEST_F(Lists, ThatAreBrokenSlowOrHugeLeaveWhatIsThere) {
  Upload("Leaderboard/topScorers.json", "<html>");
  // A valid list followed by a megabyte of blanks: it is refused for its size, not its content.
  Upload("Leaderboard/DE_topScorers.json", toJson(Chefs()) + std::string(1 << 20, ' '));
  RunningGame& game = Start();
  EXPECT_THAT(game.TakeFaults(), ElementsAre(HasSubstr("Can't convert scorer list for global")));
  EXPECT_FALSE(Manager().IsInitialized());

  Publish(Chefs(300));
  game.Do(R"(cloud {"delay": 7})");
  finish(Manager().Initialize_Async());
  EXPECT_FALSE(Manager().IsInitialized());
  game.Do(R"(cloud {"delay": 0})");
  finish(Manager().Initialize_Async());
  // Of the 300 published, the first 100 are kept.
  EXPECT_EQ(Manager().GlobalList().size(), 100u);
}

TEST_F(Lists, SurviveNamesThatEndInTheMiddleOfACharacter) {
  // The first name ends in a lone lead byte, the second in half a surrogate pair. The third has a
  // stray half, an escaped backslash that must stay text, and a whole pair.
  Upload("Leaderboard/topScorers.json",
         "{\"list\": [{\"name\": \"a\xC3\"},"
         R"({"name": "b\ud83d"}, {"name": "\uDE00\\ud83d\ud83d\ude00"}]})");
  Start();
  std::vector<std::string> names;
  for (const auto& chef : Manager().GlobalList()) names.push_back(chef.name);
  EXPECT_THAT(names, ElementsAre("a\uFFFD", "b\uFFFD", "\uFFFD\\ud83d\U0001F600"));
}

TEST_F(Lists, GiveWayToTheRankThatTheCloudHasPublished) {
  RunningGame& game = Start();
  finish(game.Get<IUserDataAccess>().UpdateField("GlobalRank", 37));
  Publish(Chefs());
  game.Restart();
  game.Tap("Buttons/Ranks");
  EXPECT_EQ(Manager().Rank(), 37);
  EXPECT_EQ(game.Get<Preferences>().integer("GlobalRank"), 37);
  // The local rank is still estimated, here from a score of 0.
  EXPECT_EQ(Manager().LocalRank(), 9999);
}

TEST_F(Lists, OfTheBuildAreInOrderAndWithinAPlayersReach) {
  RunningGame& game = Start({.content = {packedFolder() / "carried"}, .cloud = packedFolder() / "cloud"});
  ASSERT_TRUE(Manager().IsLeaderboardsReady());
  EXPECT_TRUE(std::ranges::is_sorted(Manager().GlobalList(), std::greater(), &zeph::PlayerScoreInformation::score));
  game.Tap("Buttons/Ranks");
  Serve(1000);
  EXPECT_THAT(Manager().Rank(), AllOf(Gt(50), Le(100)));
}

}  // namespace
}  // namespace ladle::world
