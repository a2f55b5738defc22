/*
 * Plays a running game through console commands to find out when the review popup comes, what a
 * rating sends and when the store page opens. The fixture skips missions, closes what they open
 * and restarts the game some hours later; the tests then read the open canvases, the sent signals,
 * the pages the device has opened and the saved prompt count. Game time only passes in run
 * commands, so a test must let some pass before it looks.
 */
#include <gmock/gmock.h>

#include "engine/device/device.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/online/review/user_review_manager.hpp"
#include "game/universe/world_manager.hpp"
#include "services/store/store_review.hpp"
#include "support/finish.hpp"
#include "support/popups.hpp"

namespace ladle::world {
namespace {

using namespace testing;

struct Review : Test {
  Review() { HoldBackRewards(game); }

  void Ask() {
    game.Do("console ask-for-review");
    game.Do("run 3");
  }
  /// Whether the popup comes once the screens that the missions have opened are closed, and he has played for a while.
  bool IsAskedAfter(int missions) {
    game.Do("console skip-missions " + toText(missions));
    // Up to thirty rounds of two seconds. The check comes before the next closing, so a popup that
    // has opened stays open for the caller.
    for (int seconds = 0; seconds < 60 && !IsOpen(); seconds += 2) {
      game.Get<IUICanvasManager>().CloseAllCanvases(true);
      game.Do("run 2");
    }
    return IsOpen();
  }
  void ComeBackAfter(int hours) {
    // Hours become seconds here. The rewards are held back again, as in the constructor, because
    // the game has just been restarted.
    RestartUngreeted(game, hours * 3600);
    HoldBackRewards(game);
  }
  bool IsOpen() { return game.Get<IUICanvasManager>().IsCanvasOpen("UserReview"); }
  // Joins rating and text with nothing between them: "5N#" is the rating 5 followed by the text
  // "N#".
  std::string Sent() {
    std::string all;
    for (auto& sent : game.Signals("UserReviewSentEvent"))
      all += toJson(sent["Rating"]) + std::string(sent["Review"].text());
    return all;
  }
  const std::vector<std::string>& Opened() { return static_cast<HeadlessDevice&>(game.Get<Device>()).opened(); }

  RunningGame game{{.atStart = {"remote enable_review_popup true"}}};
};

TEST_F(Review, IsAskedForAtEveryFifthMissionButOnceADayAndAVisit) {
  auto& state = *game.driver().world().Data().UniverseStateData;
  // A saved time that cannot be read must not keep the popup away: the fifth mission still brings
  // it.
  state.persistentUserReviewData.lastPromptedTime.savedString = "damaged";
  EXPECT_FALSE(IsAskedAfter(4));
  EXPECT_TRUE(IsAskedAfter(1));
  // Five missions are not enough after 23 hours; one hour more completes the day, and the next
  // five bring the popup.
  ComeBackAfter(23);
  EXPECT_FALSE(IsAskedAfter(5));
  ComeBackAfter(1);
  ASSERT_TRUE(IsAskedAfter(5));

  game.Do("run 1");
  game.Do("play 3");  // gives five stars
  EXPECT_EQ(Sent(), "5N#");
  // A full day and five missions would be enough by themselves, so only the store visit can hold
  // the popup back.
  ComeBackAfter(24);
  EXPECT_FALSE(IsAskedAfter(5)) << "he has been to the store";
  EXPECT_EQ(game.Get<const PersistentUniverseStateData>().persistentUserReviewData.promptedCount, 2);
}

TEST_F(Review, IsNotAskedForRightAfterAnOfferNorBeforeOne) {
  auto& canvases = game.Get<IUICanvasManager>();
  // Counts whole seconds until the screen is open, then closes everything. A screen that never
  // comes gives 100, which fails the upper bounds below.
  auto secondsUntil = [&](const char* screen) {
    int seconds = 0;
    for (; !canvases.IsCanvasOpen(screen) && seconds < 100; ++seconds) game.Do("run 1");
    canvases.CloseAllCanvases(true);
    return seconds;
  };
  game.Do("run 45");
  game.Do("console trigger-offer Starter");
  EXPECT_LT(secondsUntil("ShopOffer"), 5);
  game.Do("console skip-missions 5");
  game.Do("run 2");
  // Clears what the missions opened, so that the count below measures only the wait after the
  // offer.
  canvases.CloseAllCanvases(true);
  EXPECT_THAT(secondsUntil("UserReview"), AllOf(Gt(30), Lt(60)));
  game.Do("console trigger-offer NightShift");
  EXPECT_THAT(secondsUntil("ShopOffer"), AllOf(Gt(30), Lt(60)));
}

TEST_F(Review, WhoLeavesBeforeItIsTimeHasNotBeenAsked) {
  Ask();  // after any popup he may play first
  game.Get<IUICanvasManager>().CloseAllCanvases(true);
  // Five seconds are too few for the popup. If they counted as asking, the return after one hour
  // would still fall within the day's wait.
  game.Do("console skip-missions 5");
  game.Do("run 5");
  ComeBackAfter(1);
  EXPECT_TRUE(IsAskedAfter(5));
}

TEST_F(Review, FourStarsLeadToTheStoreOnce) {
  Ask();
  game.Do("tap Stars/4");
  game.Do("tap Body/Send");
  // The second tap must add neither another signal nor another visit to the store.
  game.Tap("Body/Send");
  EXPECT_EQ(Sent(), "4N#");
  EXPECT_THAT(Opened(), ElementsAre(game.Get<Device>().storePage()));
  EXPECT_FALSE(IsOpen());
}

TEST_F(Review, FewerStarsAskForWords) {
  // In UTF-8 an "ä" takes two bytes, so 98 letters and one "ä" make 100. The longer comment is cut
  // there, between two whole characters.
  for (const std::string& comment : {std::string(), std::string(98, 'a') + "ää" + std::string(50, 'b')}) {
    Ask();
    game.Do("tap Stars/3");
    game.Do("tap Stars/2");
    EXPECT_TRUE(game.Shows("Stars/1/Lit") && !game.Shows("Stars/2/Lit") && !game.Shows("Stars/3/Lit"));
    // With few stars the first Send sends nothing and leads to the comment field; the second one
    // below sends, even if nothing was typed.
    game.Tap("Body/Send");
    EXPECT_EQ(Sent(), "");
    EXPECT_THAT(game.TakeFaults(), IsEmpty());
    game.Do("tap Body/Comment");
    if (!comment.empty()) game.Do("type " + comment);
    game.Tap("Body/Send");
    EXPECT_EQ(Sent(), comment.empty() ? "2E#" : "2" + std::string(98, 'a') + "ä");
  }
  EXPECT_THAT(Opened(), IsEmpty());
}

TEST_F(Review, NothingOpensWhenTheStoreRefuses) {
  EXPECT_FALSE(finish(game.Get<zeph::IZephUserReviewManager>().LaunchReviewFlow())) << "before any request";
  game.Get<LocalStoreReview>().line().failure = "busy";
  EXPECT_FALSE(IsAskedAfter(5));
  // The refused attempt is counted although no popup was seen.
  EXPECT_EQ(game.Get<const PersistentUniverseStateData>().persistentUserReviewData.promptedCount, 1);
}

}  // namespace
}  // namespace ladle::world
