/*
 * Plays rewards through a whole running game, mostly by console commands and taps, and compares
 * balances, screens and signals. The main fixture starts a game without tutorials and remembers
 * its first gem balance, so payments show up as differences. A command is usually followed by a
 * run of game time, because screens open and counters move some frames after their cause. Restarts
 * within a test check that what was paid or is still owed survives in the saved data. The last
 * tests use a small test world instead and drive the reward system by signals.
 */
#include <gmock/gmock.h>

#include "foundation/scenes/registrator.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/economy/rewards/restaurant_manager_system.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/reward_system.hpp"
#include "game/world_core/reward_accessor.hpp"
#include "support/popups.hpp"
#include "support/running_game.hpp"
#include "support/test_world.hpp"

namespace ladle::world {
namespace {

using namespace testing;

/// Levels 2 and 3 bring 5 gems each, which no guest does.
struct Rewards : Test, RunningGame {
  Rewards() : RunningGame({.tutorials = Tutorials::Off}) { Do("run 1"); }
  bool IsOpen(const std::string& screen) { return Get<IUICanvasManager>().IsCanvasOpen(screen); }
  zeph::BigNum GemsWon() { return Balance("HC") - gems; }
  // 40 experience passes the threshold of the second level but not of the third, and the two
  // seconds give the reward screen time to open for the taps that follow.
  void ReachLevelTwo() {
    Do("console add-experience 40");
    Do("run 2");
  }
  void Watch() {
    Do("tap Watch");
    Do("run 6");
    Tap("advertisement/Top/Close");
  }
  // Read after the RunningGame base has started and before the constructor body runs its first
  // second, so GemsWon counts from the very start, also across a Restart.
  zeph::BigNum gems = Balance("HC");
};

TEST_F(Rewards, LevelsWaitForThePlayerAndForEachOther) {
  Tap("Pantry");
  // 120 experience passes two levels at once, while the open pantry keeps both screens back.
  Do("console add-experience 120");
  Do("run 3");
  EXPECT_FALSE(IsOpen("LevelUpReward"));
  Tap("Panel/Close");
  Do("run 3");
  EXPECT_EQ(Text("Prize/Star/Level"), "2");
  EXPECT_FALSE(Shows("Card/Decorations"));
  // The third level is reached too, but its gems come with its own screen.
  EXPECT_EQ(GemsWon(), 5);
  Tap("Choices/Collect");
  Do("run 1");
  EXPECT_EQ(Text("Prize/Star/Level"), "3");
  EXPECT_TRUE(Shows("Tiles/4/Icon"));
  EXPECT_FALSE(Shows("Tiles/More")) << "all four are there";
  EXPECT_THAT(TakeFaults(), IsEmpty());
  // The second screen is left uncollected: its 5 gems have to be there after the restart all the
  // same, and only once.
  Restart();
  EXPECT_EQ(GemsWon(), 10);
}

TEST_F(Rewards, ALevelThatWasNeverShownComesOnceAtTheNextStart) {
  Do("console add-experience 40");
  // Half a second is too short for the reward screen, so the level is still owed when the game
  // restarts.
  Do("run 0.5");
  // The first restart shows the screen and the second does not, while the gain since the fixture's
  // start stays at 5 gems both times.
  for (bool isFirst : {true, false}) {
    Restart();
    EXPECT_EQ(Get<RewardAccessor>().LastClaimableLevel(), 0) << "or the star would offer it again";
    Do("run 3");
    EXPECT_EQ(IsOpen("LevelUpReward"), isFirst);
    EXPECT_EQ(GemsWon(), 5);
  }
}

TEST_F(Rewards, ALevelWaitsForItsRestaurant) {
  HoldBackRewards(*this);
  Do("console add-experience 40");
  Do("console switch-world ItalyWorld");
  Do("run 8");
  Tap("WorldIntro/Panel/Body/Open");  // which no reward would cover
  Do("run 4");
  EXPECT_LT(Balance("SC"), 300) << "the diner's reward is in its own coins";
  EXPECT_FALSE(IsOpen("LevelUpReward"));
  // Counting begins anew here, so the 5 gems checked below can only have come after the return to
  // the diner.
  gems = Balance("HC");
  Do("console switch-world USWorld");
  Do("run 8");
  EXPECT_TRUE(IsOpen("LevelUpReward"));
  EXPECT_EQ(GemsWon(), 5);
}

TEST_F(Rewards, ALevelsGemsAreSeenAsTheyLand) {
  auto shown = [this] { return std::stoi(Text("Top/Counters/Gems/Value")); };
  const int before = shown();
  for (auto [experience, isTaken] : {std::pair(40, true), std::pair(80, false)}) {
    Do("console add-experience " + std::to_string(experience));
    Do("run 2");
    ASSERT_TRUE(IsOpen("LevelUpReward"));
    const int all = int(Balance("HC").ToInt());
    // The balance already holds the level's 5 gems while the counter at the top still shows the
    // sum without them.
    EXPECT_EQ(shown(), all - 5);
    // Collecting and closing all screens by force must both bring the counter up to date.
    isTaken ? Tap("Choices/Collect") : Get<IUICanvasManager>().CloseAllCanvases(true);
    Do("run 2");
    EXPECT_EQ(shown(), all);
  }
  EXPECT_EQ(shown(), before + 10);
}

TEST_F(Rewards, AnAdvertisementDoublesALevel) {
  ReachLevelTwo();
  Watch();
  EXPECT_EQ(GemsWon(), 10);
  const std::string coins = Get<RewardAccessor>().LevelUpReward()[0].currencyReward[0].Amount().GetReadableName();
  EXPECT_EQ(toJson(Signals("LevelRewardCollected").at(0)),
            R"({"EventName":"Progression_Level_Reward","Value":")" + coins + R"(-SC-2","Type":1})");
}

TEST_F(Rewards, ATicketDoublesItOnceHoweverOftenItIsPressed) {
  // With two tickets in hand a second press could be paid for, so a double charge would show.
  Do("console add-currency BT 2");
  zeph::BigNum tickets = Balance("BT");
  ReachLevelTwo();
  Button& ticket = *zeph::Registrator::Get("LevelRewardToken")->GetButton();
  ticket.click();
  ticket.click();
  EXPECT_EQ(GemsWon(), 10);
  EXPECT_EQ(Balance("BT"), tickets - 1);
}

TEST_F(Rewards, AnAbsenceIsPaidAtTheStartAndMultipliedOnce) {
  // Five hours away are paid as two, the limit without a manager.
  Restart(5 * 3600);
  Do("run 2");
  EXPECT_EQ(Text("Body/Earned/Text"), "2h MAX");
  zeph::BigNum earned = Get<OfflineEarningAccessor>().EarnedAmount, before = Balance("SC");
  // The plain earnings are in the balance before anything is tapped; the advertisement adds its
  // multiple on top.
  EXPECT_GE(before, earned);
  EXPECT_EQ(Text("Words/Sum/Text"), (earned * 2.5).GetReadableName());
  EXPECT_THAT(TakeFaults(), IsEmpty());
  Watch();
  const double times = Get<OfflineEarningAccessor>().RewardedVideoMultiplier();
  EXPECT_NEAR((Balance("SC") - before).ToFloat(), times * earned.ToFloat(), 100);

  Do("open OfflineIncome");
  Do("run 1");
  EXPECT_FALSE(Sees("Watch"));
  Tap("Buttons/Collect");
  EXPECT_FALSE(IsOpen("OfflineIncome"));
}

TEST_F(Rewards, AManagerShowsHisTimeAndCollectingAddsNothing) {
  Get<RestaurantManagerSystem>().IncreaseManagerDuration(48, 8);
  Restart(5 * 3600);
  Do("run 2");
  EXPECT_THAT(Text("Body/Earned/Text"), AllOf(StartsWith("5h"), Not(HasSubstr("MAX"))));
  // Of 48 hours, 5 pass during the absence and 43 remain, which is 1d 19h; the two seconds since
  // the start bring the display down to 1d 18h.
  EXPECT_THAT(Text("On duty/Left/Text"), StartsWith("1d 18h"));
  zeph::BigNum before = Balance("SC");
  Do("tap Buttons/Collect");
  EXPECT_EQ(Balance("SC"), before);
}

TEST(FirstRewards, AreNotMultipliedByTicketsThatNobodyHasExplained) {
  RunningGame game({.tutorials = Tutorials::On});
  game.Do("run 1");
  // The screen is closed between the rounds, so the second one builds its choices after the
  // tutorial is done.
  for (bool isExplained : {false, true}) {
    if (isExplained) game.Do("console complete-tutorial T_Boost");
    game.Do("open LevelUpReward");
    game.Do("run 1");
    EXPECT_EQ(game.Shows("Choices/Ticket"), isExplained);
    game.Get<IUICanvasManager>().CloseAllCanvases(true);
    game.Do("run 1");
  }
}

TEST_F(Rewards, ATicketThatIsBoughtOnTheSpotCanBeUsed) {
  // Adding the negated balance leaves no tickets, so the first tap on the ticket leads to the
  // shop. Twelve are bought there and one is spent, which leaves the 11 checked at the end.
  Do("console add-currency BT -" + Balance("BT").GetReadableName());
  ReachLevelTwo();
  Tap("Choices/Ticket");
  Tap("tickets-12/Buy");
  Do("run 3");
  Tap("ShopPurchasedItems/Panel/Body/Claim");
  Do("run 1");
  Tap("Choices/Ticket");
  EXPECT_EQ(GemsWon(), 10);
  EXPECT_EQ(Balance("BT"), 11);
}

TEST(WatchedAdvertisement, StaysPaidWhenTheGameIsKilledRightAfterIt) {
  for (const char* cause : {"console add-experience 40", "away 18000"}) {
    SCOPED_TRACE(cause);
    TemporaryFolder data, left;
    float coins = 0;
    {
      RunningGame game({.data = data.path(), .tutorials = Tutorials::Off});
      for (const char* command : {"run 1", cause, "run 2", "tap Watch", "run 6", "tap advertisement/Top/Close"})
        game.Do(command);
      game.Do("run 0.3");
      coins = game.Balance("SC").ToFloat();
      // The folder is copied while the first game still runs, so the copy holds what a killed game
      // would leave behind, without anything a regular close may write.
      std::filesystem::copy(data.path(), left.path(), std::filesystem::copy_options::recursive);
    }
    RunningGame game({.data = left.path(), .tutorials = Tutorials::Off});
    EXPECT_NEAR(game.Balance("SC").ToFloat(), coins, 20);
  }
}

struct Sequences : Test, TestWorld {
  Sequences() { economy.rewards.tutorialRewards.push_back({"Grow", Reward().AddCurrency({"HC", 7})}); }
  void CompleteTutorial() { Get<SignalBus>().fire(TutorialCompleteEvent{"Grow"}); }
};

TEST_F(Sequences, WaitUntilEachPauseIsTakenBack) {
  Start();
  auto& rewards = Get<IRewardSystem>();
  rewards.PauseSequences();
  rewards.PauseSequences();
  CompleteTutorial();
  CompleteTutorial();
  // Two pauses need two releases: after the first nothing is paid, after the second both rewards
  // of 7 arrive, 14 together.
  for (int paid : {0, 14}) {
    rewards.EnableSequences();
    loop.run(0.5);
    EXPECT_EQ(Balance("HC"), paid);
  }
  EXPECT_EQ(universeState.pendingRewards.size(), 0u);
}

TEST_F(Sequences, DoNotPayWhatAnotherWorldHasPaidMeanwhile) {
  Start();
  CompleteTutorial();
  // The reward is queued but not yet paid. Emptying the shared list plays the part of the other
  // world that has paid it.
  universeState.pendingRewards = {};
  loop.run(0.5);
  EXPECT_EQ(Balance("HC"), 0);
}

TEST_F(Sequences, AWorldThatWasEarnedIsOpenedAtTheNextStartAndOnlyOnce) {
  for (auto* world : {"USWorld", "Next"}) universeData.allWorldIdentifiers.emplace_back().identifier = world;
  missions.missionSystemSettings.unlockWorldMissionAmount = 1;
  state.persistentMissionData.completedMissions.Add("soup");
  Start();
  Get<SignalBus>().fire(WorldUnlockMissionCompleted{});
  EXPECT_EQ(std::ranges::count(universeState.unlockedWorlds, "Next"), 1);
}

}  // namespace
}  // namespace ladle::world
