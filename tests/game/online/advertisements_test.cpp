/*
 * Plays a whole game against a local ad service and checks when rewarded ads and interstitials are
 * shown, refused, counted and loaded again. A show is started without being awaited, and its
 * answer lands in the viewer's string once it has ended or been refused, so the tests compare that
 * string before and after time runs. Text commands steer the game, the service and the clock. The
 * daily count is read from persistent data. The last two tests leave shows aside and check the
 * pacing of interstitials and the rounding of revenue.
 */
#include "services/online/advertisements.hpp"

#include <gmock/gmock.h>

#include "foundation/advertising/ad_events.hpp"
#include "foundation/advertising/interstitial_pacing.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "services/advertising/local_ad_service.hpp"
#include "services/analytics/local_attribution.hpp"
#include "services/online/attribution.hpp"
#include "support/running_game.hpp"

namespace ladle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* closeButton = "advertisement/Top/Close";

// Jumps the whole span at once and then ticks, without running the game for the seconds in
// between.
void Skip(VirtualClock& clock, int seconds) {
  clock.sleep(std::chrono::seconds(seconds));
  clock.tick();
}

struct Advertisements : testing::Test {
  struct Viewer final : Lifetime {
    std::string outcomes;
    // The task is taken by value, so the coroutine owns it while it waits. A word is added only on
    // completion, so the string follows the order in which shows ended, not the order in which
    // they began.
    Task<> Note(Task<bool> show) { outcomes += co_await std::move(show) ? "yes " : "no "; }
  };

  RunningGame game{{.tutorials = Tutorials::Off}};
  Owned<Viewer> viewer = makeOwned<Viewer>();

  Advertisements() { game.Do("run 1"); }
  zeph::IAdManager& ads() { return game.Get<zeph::IAdManager>(); }
  int WatchedToday() { return game.Get<const PersistentUniverseStateData>().persistentAdsData.amount; }
  // Closes the ad after the given time whether or not it has played to its end: with the service's
  // usual ads, 2 seconds bring a "no " and 6 a "yes ".
  void Watch(int seconds) {
    viewer->Note(ads().ShowRewardedAd()).forget();
    game.Do("run " + toText(seconds));
    game.Tap(closeButton);
  }
};

TEST_F(Advertisements, RewardOnlyThoseWhoWatchToTheEnd) {
  std::vector<std::string> told;
  auto listening = game.Get<SignalBus>().on<zeph::AdAnalyticsEvent>(
      [&](const zeph::AdAnalyticsEvent& event) { told.push_back(event.EventName + event.ProgressionId); });
  Watch(2);
  EXPECT_EQ(viewer->outcomes, "no ");
  EXPECT_EQ(WatchedToday(), 0);

  viewer->Note(ads().ShowRewardedAd()).forget();
  viewer->Note(ads().ShowRewardedAd()).forget();  // a double tap
  game.Do("run 6");
  EXPECT_FALSE(game.Sees("Pantry"));
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap(closeButton);
  // The middle "no " belongs to the double tap: one of its two calls is refused, and the ad is
  // rewarded and counted once.
  EXPECT_EQ(viewer->outcomes, "no no yes ");
  EXPECT_EQ(WatchedToday(), 1);
  // The ad that was closed too early sends its three events as well, all with RV0. The next has
  // RV1 although WatchedToday was still 0, so the suffix does not follow the rewarded count.
  EXPECT_THAT(told, ElementsAre("Ad_Impression_RV0", "Ad_RevenuePaid_RV0", "Ad_Watched_RV0", "Ad_Impression_RV1",
                                "Ad_RevenuePaid_RV1", "Ad_Watched_RV1"));
}

TEST_F(Advertisements, FailedLoadsAreTriedAgainEverMoreSeldom) {
  game.Do(R"(ads {"hasNone": true, "failsToShow": true})");
  std::vector<long> gaps;
  double last = game.Get<Clock>().unscaledTime();
  auto failing = game.Get<AdService>().events(AdKind::Rewarded).loadFailed.add([&](auto&, auto&) {
    const double now = game.Get<Clock>().unscaledTime();
    // The exchange returns the time of the previous failure and stores this one, so each entry is
    // the distance between two failures. The first is measured from just before the show.
    gaps.push_back(std::lround(now - std::exchange(last, now)));
  });
  viewer->Note(ads().ShowRewardedAd()).forget();
  game.Do("run 195");
  EXPECT_EQ(viewer->outcomes, "no ");
  // The waits double from 2 to 64 and stay there. They add up to 190, so 195 seconds hold exactly
  // these failures and the next attempt is due at 254.
  EXPECT_THAT(gaps, ElementsAre(0, 2, 4, 8, 16, 32, 64, 64));

  int refreshes = 0;
  auto button = ads().RegisterForRewardedVideoReadyEvent([&] { ++refreshes; });
  EXPECT_FALSE(ads().IsRewardedReady());
  game.Do(R"(ads {"hasNone": false})");
  // 195 and 64 make 259, just past the attempt due at 254. A shorter run could end before the
  // service is asked again.
  game.Do("run 64");
  EXPECT_EQ(refreshes, 1);
  EXPECT_TRUE(ads().IsRewardedReady());
}

TEST_F(Advertisements, ASilentOrLateServiceKeepsNobodyWaiting) {
  game.Do(R"(at-start ads {"isSilent": true})");
  game.Restart();
  viewer = makeOwned<Viewer>();
  int refreshes = 0;
  auto button = ads().RegisterForRewardedVideoReadyEvent([&] { ++refreshes; });
  viewer->Note(ads().ShowRewardedAd()).forget();
  viewer->Note(ads().ShowInterstitialAd()).forget();
  // No time has run since the calls, so a show without a loaded ad must answer at once instead of
  // waiting for the service.
  EXPECT_EQ(viewer->outcomes, "no no ");
  game.Do("run 20");
  EXPECT_TRUE(game.Sees("Pantry"));

  game.Do(R"(ads {"isSilent": false, "delay": 10})");
  game.Do("run 9");
  EXPECT_FALSE(ads().IsRewardedReady());
  game.Do("run 2");
  // The ad arrives between 9 and 11 seconds after the service wakes up, and the button hears of it
  // once.
  EXPECT_EQ(refreshes, 1);
  Watch(6);
  viewer->Note(ads().ShowRewardedAd()).forget();  // the next one is still on its way
  EXPECT_EQ(viewer->outcomes, "no no yes no ");
  game.Do("run 10");
  EXPECT_TRUE(ads().IsRewardedReady());
}

TEST_F(Advertisements, TheDailyLimitOutlastsARestartAndEndsWithTheDay) {
  game.Do(R"(ads {"seconds": 0})");
  // These 29 and the one below reach the limit of 30. The last does not go through Watch, because
  // readiness has to be asked while that ad is still open.
  for (int count = 0; count < 29; ++count) Watch(1);
  viewer->Note(ads().ShowRewardedAd()).forget();
  EXPECT_FALSE(ads().IsRewardedReady());  // every button asks so after its tap, which loads the next one
  game.Do("run 1");
  game.Tap(closeButton);
  EXPECT_EQ(WatchedToday(), 30);
  EXPECT_FALSE(ads().IsRewardedReady());
  game.Restart();
  game.Do("run 1");
  EXPECT_TRUE(ads().IsMaxRewardedWatched());
  EXPECT_FALSE(ads().IsRewardedReady());
  // A full day away reaches the next date at whatever hour the test began.
  game.Do("away 86400");
  game.Do("run 1");
  EXPECT_TRUE(ads().IsRewardedReady());
}

TEST_F(Advertisements, AreThereAgainAtTheMidnightThatThePlayerPlaysThrough) {
  game.Do(R"(ads {"seconds": 0})");
  Watch(1);
  // Sets the count straight to the limit, so that only the change of date can make ads available
  // again.
  game.Get<zeph::IAdDataGetter>().SetRewardedVideoWatchedCount(30);
  int refreshes = 0;
  auto button = ads().RegisterForRewardedVideoReadyEvent([&] { ++refreshes; });
  game.Do("set-clock 2026-01-05 23:59:58");
  game.Do("run 1");
  EXPECT_EQ(refreshes, 0);
  // The first second ended at 23:59:59, still the old day; these three lead to 00:00:02.
  game.Do("run 3");
  EXPECT_GT(refreshes, 0);
  EXPECT_TRUE(ads().IsRewardedReady());
  Watch(1);
  EXPECT_EQ(WatchedToday(), 1) << "without yesterday's";
}

TEST_F(Advertisements, CountOnceAfterASessionReload) {
  game.Get<zeph::SessionReloader>().ReloadSession({}).forget();
  game.Do("run 5");
  Watch(6);
  EXPECT_EQ(viewer->outcomes, "yes ");
  // A listener that survived the reload beside its successor would count the same ad twice.
  EXPECT_EQ(WatchedToday(), 1);
}

TEST_F(Advertisements, ThatLeadElsewhereForLongAreStillRewarded) {
  viewer->Note(ads().ShowRewardedAd()).forget();
  // The ad is still open during these ten minutes. They cause one session reload, which must not
  // cost the player the reward.
  game.Do("put-away 600");
  game.Do("run 6");
  game.Tap(closeButton);
  EXPECT_EQ(viewer->outcomes, "yes ");
  game.Do("run 1");
  EXPECT_EQ(game.Signals("SessionReloadStarted").size(), 1u);
}

TEST_F(Advertisements, InterstitialsWaitForTheirTimeAndSpareNewcomersTutorialsAndPayers) {
  // Tells whether an interstitial was shown and empties the string, so each attempt is judged
  // alone. The close button is tapped only if it is there, since a refused show opens nothing.
  auto attempt = [&] {
    viewer->Note(ads().ShowInterstitialAd()).forget();
    game.Do("run 1");
    if (game.Sees(closeButton)) game.Tap(closeButton);
    return std::exchange(viewer->outcomes, "") == "yes ";
  };
  auto pass = [&](int seconds) { Skip(dynamic_cast<VirtualClock&>(game.Get<Clock>()), seconds); };
  pass(600);
  EXPECT_FALSE(attempt()) << "it is his first session";
  game.Restart();
  viewer = makeOwned<Viewer>();
  game.Do("run 1");
  EXPECT_FALSE(attempt()) << "the session has just begun";
  pass(600);
  ads().StopInterstitials();
  EXPECT_FALSE(attempt());
  ads().OpenInterstitials();
  EXPECT_TRUE(attempt());
  EXPECT_FALSE(attempt()) << "one has just been shown";
  pass(180);
  game.Get<zeph::IAdMediationAdapter>().SetAdsDisabled(true);
  EXPECT_FALSE(attempt());
  game.Get<zeph::IAdMediationAdapter>().SetAdsDisabled(false);
  // The same moment is enough once ads are enabled again, so the refused attempt has not restarted
  // the wait.
  EXPECT_TRUE(attempt());
}

TEST_F(Advertisements, TimeInTheBackgroundDoesNotShortenTheGap) {
  using namespace std::chrono_literals;
  VirtualClock clock;
  zeph::InterstitialPacing pacing(clock, game.Get<zeph::IAdDataGetter>(), clock.utc() - 1h);
  pacing.OnClosed(AdKind::Interstitial);
  Skip(clock, 30);
  pacing.OnPause(true);
  Skip(clock, 600);
  pacing.OnPause(false);
  // 30 seconds before the pause and 149 after it make 179, one short of the 180 needed. Had the
  // 600 in the background counted, the gap would have been over long before.
  Skip(clock, 149);
  EXPECT_FALSE(pacing.Allows());
  Skip(clock, 1);
  EXPECT_TRUE(pacing.Allows());
}

TEST_F(Advertisements, AttributionRoundsHalfCentsToTheEvenOne) {
  auto& attribution = game.Get<zeph::IAttributionManager>();
  attribution.StartAttribution("player");
  game.Do("run 1");
  // Both prices are exact in binary, so they are true ties: 2.125 goes down to the even 2.12 and
  // 0.375 up to the even 0.38. Rounding halves upwards would give 2.13.
  for (auto [price, sent] : {std::pair{2.125f, 2.12}, {0.375f, 0.38}}) {
    attribution.SendAttributionRevenueEvent(price, "EUR", "");
    EXPECT_DOUBLE_EQ(game.Get<LocalAttribution>().posted().back()["revenue"].number(), sent);
  }
}

}  // namespace
}  // namespace ladle
