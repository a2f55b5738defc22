/*
 * Plays the daily reward popup inside a whole running game. Each test bends the save or the reward
 * table, opens the popup, taps Claim and then compares balances, the claimed count and the texts
 * on screen. The tests write into the game's own data through const_cast, so they make their
 * changes before Open, and the popup is built from them. Game time matters as well: a claim pays
 * only when the day is due, and the counters and cards for what was won stay for a moment after
 * the tap.
 */
#include <gmock/gmock.h>

#include "engine/ui/graphic.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/decoration/decoration_accessor.hpp"
#include "game/economy/rewards/daily_reward_accessor.hpp"
#include "game/economy/unlocks/unlock_accessor.hpp"
#include "kernel/clock.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using namespace ladle::world;
using namespace testing;
using namespace std::chrono_literals;

namespace {

/// The game begins at 10:00, and rewards are due at 9:00.
struct DailyReward : Test {
  RunningGame game{{.tutorials = Tutorials::Off}};

  void Open() {
    game.Do("run 1");
    game.Tap("Right/Daily");
  }
  int Claimed() { return game.Get<DailyRewardAccessor>().GetDailyRewardClaimedCount(); }
  DailyLoginReward& Today() {
    // The reference leads into the game's own table, so writing to it changes what is paid. It is
    // the entry of the first day, however many days have been claimed.
    return const_cast<UniverseData&>(game.Get<const UniverseData>()).dailyLoginData.dailyRewards.at(0);
  }
};

TEST_F(DailyReward, IsPaidOnceHoweverOftenItIsTapped) {
  zeph::BigNum gems = game.Balance("HC");
  Open();
  EXPECT_TRUE(game.Shows("Days/1/Today"));
  // Two taps with no run between them, so the second finds the popup just as the first left it.
  game.Do("tap Claim");
  game.Do("tap Claim");
  game.Tap("DailyReward/Panel/Close");
  Open();
  game.Tap("Claim");
  EXPECT_EQ(game.Balance("HC"), gems + 5);
  EXPECT_EQ(Claimed(), 1);
  EXPECT_TRUE(game.Shows("Days/1/Tick"));
  EXPECT_FALSE(game.Shows("Days/2/Today"));
  // From 10:00 to 9:00 the next day is 23 hours. The text matches 22:59:50 to 22:59:59, so the
  // steps since the claim may take about ten seconds of game time at most.
  EXPECT_THAT(game.Text("Body/Waiting"), HasSubstr("22:59:5"));

  game.Restart(3600);
  EXPECT_EQ(game.Balance("HC"), gems + 5);
  EXPECT_EQ(Claimed(), 1);
}

TEST_F(DailyReward, BecomesDueWhileThePopupIsOpenAndTheWeeksGoRound) {
  // Makes the next reward due five seconds from now. The count is written after this call, so 8
  // stands whatever the call did to it.
  game.Get<DailyRewardAccessor>().IncreaseClaimedRewardAmount(game.Get<Clock>().utc() + 5s);
  // Eight claims are a week of seven and one day more, so the second day is next: 8 % 7 = 1,
  // counted from 0.
  const_cast<PersistentUniverseStateData&>(game.Get<const PersistentUniverseStateData>()).dailyRewardsClaimed = 8;
  zeph::BigNum tickets = game.Balance("BT");
  Open();
  game.Tap("Claim");
  EXPECT_EQ(Claimed(), 8);
  game.Do("run 3");
  EXPECT_TRUE(game.Shows("Days/2/Today"));
  EXPECT_EQ(game.Text("Days/2/Prize/Text"), "×2");
  game.Tap("Claim");
  EXPECT_EQ(game.Balance("BT"), tickets + 2);
  EXPECT_TRUE(game.Shows("Header/Tickets"));
  game.Do("run 3");
  EXPECT_FALSE(game.Shows("Header/Tickets"));
}

TEST_F(DailyReward, ShowsTheTokensUntilTheyHaveLandedEvenIfItIsClosed) {
  Today().currencyValue = {"DT", zeph::BigNum::parse("1e30")};
  Open();
  game.Do("tap Claim");
  game.Tap("DailyReward/Panel/Close");
  EXPECT_TRUE(game.Shows("Tokens/Card"));
  game.Do("run 3");
  EXPECT_FALSE(game.Shows("Tokens/Card"));
  EXPECT_GE(game.Balance("DT"), zeph::BigNum::parse("1e30"));
}

TEST_F(DailyReward, ADayOfAnUnknownKindPaysItsCurrency) {
  Today().type = "Surprise";
  zeph::BigNum gems = game.Balance("HC");
  Open();
  game.Tap("Claim");
  EXPECT_EQ(game.Balance("HC"), gems + 5);
  EXPECT_THAT(game.TakeFaults(), ElementsAre(HasSubstr("Couldn't find daily reward type in enums.")));
}

TEST_F(DailyReward, AMysteryPaysWhatItNamesAndShowsItOnlyThen) {
  Today().type = "Mystery";
  zeph::BigNum gems = game.Balance("HC");
  Open();
  EXPECT_EQ(game.Text("Days/1/Prize/Text"), "?");
  game.Tap("Claim");
  EXPECT_EQ(game.Balance("HC"), gems + 5);
  EXPECT_EQ(game.Text("Days/1/Prize/Text"), "5");
}

TEST_F(DailyReward, TheGiftOfTheFirstWeekIsWorthItsGemsTheSecondTime) {
  const DailyLoginReward& gift = game.Get<const UniverseData>().dailyLoginData.dailyRewards.at(6);
  ASSERT_TRUE(game.Get<DecorationAccessor>().IsGiftOnly(gift.decorationID));
  // The first pass unlocks the decoration, and that is what makes it owned in the second, so the
  // order matters.
  for (const bool isOwned : {false, true}) {
    auto& save = const_cast<PersistentUniverseStateData&>(game.Get<const PersistentUniverseStateData>());
    save.dailyRewardsClaimed = 6;
    // With the present moment here the seventh day can be claimed at once. Count and time are set
    // in each pass because the first claim changes them.
    save.lastRewardClaimed = game.Get<Clock>().utc();
    const zeph::BigNum gems = game.Balance("HC");
    Open();
    EXPECT_EQ(game.Text("Seventh/Prize/Text"), isOwned ? "20" : "Cactus");
    game.Tap("Claim");
    EXPECT_TRUE(game.Get<UnlockAccessor>().IsDecorationUnlocked(gift.decorationID));
    EXPECT_EQ(game.Balance("HC"), gems + (isOwned ? 20 : 0));
    game.Tap("DailyReward/Panel/Close");
  }
}

TEST_F(DailyReward, ADecorationIsKeptWhateverBecomesOfItsFlight) {
  Today() = {"Decoration", "tablesCopper", "Decoration", "USWorld", {}};
  // Were it unlocked already, the check after the claim would prove nothing.
  ASSERT_FALSE(game.Get<UnlockAccessor>().IsDecorationUnlocked(Today().decorationID));
  Open();
  game.Tap("Claim");
  EXPECT_TRUE(game.Get<UnlockAccessor>().IsDecorationUnlocked(Today().decorationID));
  EXPECT_EQ(Claimed(), 1);
  game.TakeFaults();  // a world without the decoration mode has nowhere for it to land
}

}  // namespace
