#include <gmock/gmock.h>

#include "game/data/persistent_universe_state_data.hpp"
#include "game/events/rushes/weekly_events_accessor.hpp"
#include "game/tutorials/tutorial_controller.hpp"
#include "game/universe/world_manager.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "support/popups.hpp"

namespace ladle::world {
namespace {

using enum WeeklyEventType;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
constexpr double hour = 3600, day = 24 * hour;
const std::string popup = "CustomerRushEvent", go = popup + "/Panel/Body/Go";

/// The 5th of January 2026 is a Monday.
struct Week : RunningGame {
  explicit Week(const char* now, Driver::Settings settings = {}) : RunningGame(WithCalendar(settings, now)) {
    Do("run 0.2");
  }
  static Driver::Settings WithCalendar(Driver::Settings settings, const char* now) {
    settings.now = parseDate(now);
    settings.calendar = Calendar::On;
    return settings;
  }

  IEventRushAccessor& Rush(WeeklyEventType type) { return Get<WeeklyEventsAccessor>().Rush(type); }
  /// "CutRush: 0 points, 90 minutes left"
  std::vector<std::string> Running() {
    std::vector<std::string> lines;
    const JsonNode answer = Do("console rushes");
    for (const JsonNode& line : answer["lines"].items()) lines.emplace_back(line.text());
    return lines;
  }
  void SetClock(const std::string& now) {
    Do("set-clock " + now);
    Do("run 0.2");
  }
  void ComeBack(double secondsAway) {
    RestartUngreeted(*this, secondsAway);
    Do("run 0.2");
  }
  template <class Signal>
  void Fire(int times) {
    while (times-- > 0) Get<SignalBus>().fire(Signal{std::is_same_v<Signal, ProductCutSignal> ? "bun" : "burger"});
  }
  /// Wins the two tickets of the first goal, and leaves them there.
  void ReachFirstGoal() {
    Rush(CustomerRush).SetAttendedToEvent();
    Fire<CustomerServedEvent>(150);
    driver().world().Data().UniverseStateData->pendingRewards.clear();  // levels would greet him before the rush does
  }
  bool IsPopupOpen() { return Get<IUICanvasManager>().IsCanvasOpen(popup); }
};

TEST(Rushes, IsJoinedPlayedAndCollectedByTouch) {
  Week game("2026-01-07 19:00:00", {.locale = "de"});
  HoldBackRewards(game);
  const zeph::BigNum tickets = game.Balance("BT"), tokens = game.Balance("DT"), gems = game.Balance("HC");
  game.Fire<ProductCutSignal>(5);
  EXPECT_FALSE(game.Shows("Right/CutRush"));
  game.Do("run 3.5");
  EXPECT_THAT(game.Text("Invitation/Text"), HasSubstr("2.000"));
  EXPECT_EQ(game.Rush(CutRush).GetScore(), 0) << "he has not joined";
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap(go);
  std::vector<std::string> states;
  for (const JsonNode& signal : game.Signals("LiveOpsAnalyticsEvent")) states.emplace_back(signal["State"].text());
  EXPECT_THAT(states, ElementsAre("0", "2", "1"));

  const int score = game.Rush(CutRush).GetScore();
  game.Fire<RecipeCookedEvent>(3);
  game.Fire<ProductCutSignal>(800 - score);
  EXPECT_EQ(game.Text("Progress/Score/Text"), "800");
  game.Tap("Progress/3");
  EXPECT_EQ(game.Text("Progress/3/About/1/Text"), "×25");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap(go);
  EXPECT_EQ(game.Balance("BT"), tickets + 2);
  EXPECT_EQ(game.Balance("DT"), tokens + 10);
  game.Tap(go);
  EXPECT_FALSE(game.IsPopupOpen());

  game.ComeBack(hour);
  HoldBackRewards(game);
  game.Do("run 3.5");
  EXPECT_FALSE(game.IsPopupOpen()) << "it is no news";
  EXPECT_FALSE(game.Shows("Right/CutRush/Badge/Mark"));
  game.Fire<ProductCutSignal>(1300);
  EXPECT_EQ(game.Rush(CutRush).GetScore(), 2000);
  EXPECT_TRUE(game.Shows("Right/CutRush/Badge/Mark"));
  game.Tap("Right/CutRush");
  game.Tap(go);
  game.Tap(go);
  EXPECT_EQ(game.Balance("HC"), gems + 25);
  EXPECT_EQ(game.Text("Right/CutRush/Tag/Text"), "Fertig");
}

TEST(Rushes, TheButtonCallsUntilHeHasJoined) {
  Week game("2026-01-07 19:00:00");
  HoldBackRewards(game);
  game.Do("run 3.5");
  game.Tap(popup + "/Panel/Close");
  game.Do("run 3");
  EXPECT_TRUE(game.Shows("Right/CutRush/Badge/Mark"));
  game.Tap("Right/CutRush");
  game.Tap(go);
  game.Tap(popup + "/Panel/Close");
  EXPECT_FALSE(game.Shows("Right/CutRush/Badge/Mark"));
}

TEST(Rushes, FollowTheCalendarThroughAbsences) {
  Week game("2026-01-08 20:00:00");
  game.Rush(CutRush).SetAttendedToEvent();
  game.Fire<ProductCutSignal>(100);
  game.ComeBack(7 * day);
  EXPECT_THAT(game.Running(), ElementsAre("CutRush: 0 points, 60 minutes left")) << "another week's";
  game.ComeBack(40 * hour);
  EXPECT_THAT(game.Running(), ElementsAre("CookRush: 0 points, 1980 minutes left"));
  EXPECT_THAT(toJson(game.Do("console offers")), HasSubstr("Weekend Offered"));
  game.Do("put-away " + toText(42 * hour - 10));
  game.Do("run 0.2");
  EXPECT_THAT(game.Running(), IsEmpty());
  EXPECT_THAT(toJson(game.Do("console offers")), HasSubstr("Weekend Offered"));
  game.Do("put-away 10");
  game.Do("run 0.2");
  EXPECT_THAT(toJson(game.Do("console offers")), HasSubstr("Weekend TimedOut"));

  game.ComeBack(8 * day + 16 * hour);  // Tuesday night: all have opened meanwhile, and closed again
  EXPECT_THAT(game.Running(), IsEmpty());
  EXPECT_FALSE(game.Rush(CookRush).IsThereStartedEvent());
  EXPECT_THAT(toJson(game.Do("console offers")), HasSubstr("Weekend TimedOut"));
}

TEST(Rushes, FollowAClockThatIsSet) {
  Week game("2026-01-08 20:00:00");
  game.Rush(CutRush).SetAttendedToEvent();
  game.Fire<ProductCutSignal>(100);
  game.SetClock("2026-01-08 10:00:00");
  EXPECT_THAT(game.Running(), ElementsAre(testing::MatchesRegex("CutRush: 10. points, 660 minutes left")));
  game.ComeBack(hour);
  EXPECT_THAT(game.Running(), ElementsAre(testing::MatchesRegex("CutRush: 10. points, 600 minutes left")));
  game.SetClock("2026-01-06 20:00:00");
  EXPECT_THAT(game.Running(), ElementsAre("CustomerRush: 0 points, 60 minutes left"));
  game.Do("run 10");
  game.SetClock("2026-01-06 22:00:00");
  EXPECT_THAT(game.Running(), IsEmpty());
  game.Do("run 1");
  game.Tap(go);
  EXPECT_FALSE(game.Rush(CustomerRush).IsAttendedToEvent()) << "too late";
  EXPECT_FALSE(game.Shows("Right/CustomerRush"));
  game.SetClock("2026-03-02 09:00:00");
  game.Do("run 3.2");
  EXPECT_FALSE(game.IsPopupOpen()) << "the last one has only just come";
  game.Do("run 40");
  game.Tap(popup + "/Panel/Close");
  EXPECT_TRUE(game.Shows("Right/CustomerRush"));
  EXPECT_EQ(game.Text("Right/CustomerRush/Tag/Text"), "01d 11h");
}

TEST(Rushes, PayNothingTwiceWhenTheClockIsSetBack) {
  Week game("2026-01-13 20:00:00");
  HoldBackRewards(game);
  const zeph::BigNum tickets = game.Balance("BT");
  game.ReachFirstGoal();
  game.SetClock("2026-01-13 22:00:00");
  game.Do("run 3");
  game.Tap(go);
  EXPECT_EQ(game.Balance("BT"), tickets + 2);

  game.SetClock("2026-01-13 20:00:00");
  EXPECT_THAT(game.Running(), ElementsAre(testing::MatchesRegex("CustomerRush: 15. points, 60 minutes left")));
  EXPECT_THAT(game.Rush(CustomerRush).GetRewardStates(), ElementsAre(2, 0, 0));
  game.ComeBack(7 * day);
  EXPECT_THAT(game.Running(), ElementsAre("CustomerRush: 0 points, 60 minutes left"));

  for (const char* spent : {"2026-01-13 20:00:00", "2026-01-06 20:00:00"}) {
    game.SetClock("2026-01-13 22:00:00");
    game.SetClock(spent);
    EXPECT_THAT(game.Running(), IsEmpty()) << spent;
  }
  game.SetClock("2025-01-07 22:00:00");
  game.SetClock("2025-01-07 20:00:00");
  EXPECT_TRUE(game.Rush(CustomerRush).IsRunning()) << "his clock was a year ahead";
}

TEST(Rushes, TheWeekendsOfferIsSoldOnceAWeekend) {
  Week game("2026-01-11 22:00:00");
  auto offers = [&] { return toJson(game.Do("console offers")); };
  const zeph::BigNum gems = game.Balance("HC");
  game.Do("run 3");
  for (const char* comparison : {"Card/Weekend/OldPrice", "Card/Weekend/Stamp", "WeekendOffer/Discount"})
    EXPECT_FALSE(game.Shows(comparison)) << "nobody ever pays more";
  game.Tap("Card/Weekend/Buy");
  game.Do("run 2");
  game.Tap("Card/Weekend/Claim");
  EXPECT_EQ(game.Balance("HC"), gems + 600);
  game.ComeBack(hour);
  EXPECT_THAT(offers(), HasSubstr("Weekend Over"));
  game.ComeBack(7 * day);
  EXPECT_THAT(offers(), HasSubstr("Weekend Offered"));
}

TEST(Rushes, KeepTheirHoursWhenSummerTimeBegins) {
  Week game("2026-03-28 20:00:00", {.zone = "CET-1CEST,M3.5.0,M10.5.0/3"});
  EXPECT_THAT(game.Running(), ElementsAre("CookRush: 0 points, 1380 minutes left")) << "21:00 to 21:00";
  game.SetClock("2026-03-29 18:59:59");
  EXPECT_TRUE(game.Rush(CookRush).IsRunning());
  game.Do("run 1");
  EXPECT_FALSE(game.Rush(CookRush).IsRunning());
}

TEST(Rushes, PayWhatTheyOweOnceAcrossKills) {
  TemporaryFolder data, ended, paid;
  auto killInto = [](TemporaryFolder& from, TemporaryFolder& to) {
    std::filesystem::copy(from.path(), to.path(), std::filesystem::copy_options::recursive);
  };
  zeph::BigNum tickets;
  {
    Week game("2026-01-06 20:00:00", {.data = data.path()});
    tickets = game.Balance("BT");
    game.ReachFirstGoal();
    game.Tap("Footer/Buttons/Pantry");
    game.SetClock("2026-01-06 21:00:00");
    game.Do("run 3");
    EXPECT_FALSE(game.IsPopupOpen()) << "he is busy";
    game.Do("put-away 1");
    killInto(data, ended);
  }
  {
    Week game("", {.data = ended.path()});
    game.Get<IUICanvasManager>().CloseAllCanvases(true);
    game.Do("run 3");
    game.Tap(popup + "/Panel/Close");
    EXPECT_EQ(game.Balance("BT"), tickets + 2);
    killInto(ended, paid);
  }
  Week game("", {.data = paid.path()});
  game.Do("run 3");
  EXPECT_FALSE(game.IsPopupOpen());
  EXPECT_EQ(game.Balance("BT"), tickets + 2);
}

TEST(Rushes, ANewOneWaitsUntilTheLastIsPaid) {
  Week game("2026-01-05 10:00:00");
  const zeph::BigNum tickets = game.Balance("BT");
  game.ReachFirstGoal();
  game.ComeBack(14 * day);
  HoldBackRewards(game);
  game.Do("run 3");
  EXPECT_THAT(game.Running(), IsEmpty());
  game.Tap(go);
  EXPECT_EQ(game.Balance("BT"), tickets + 2);
  game.Do("run 2");
  EXPECT_THAT(game.Running(), ElementsAre("CustomerRush: 0 points, 2100 minutes left"));
}

TEST(Rushes, GoOnInAnotherWorldAndEndThere) {
  Week game("2026-01-06 20:00:00");
  HoldBackRewards(game);
  const zeph::BigNum tickets = game.Balance("BT");
  game.ReachFirstGoal();
  game.Do("console switch-world ItalyWorld");
  game.Do("run 8");
  game.Get<IUICanvasManager>().CloseAllCanvases(true);
  const int score = game.Rush(CustomerRush).GetScore();
  EXPECT_GE(score, 150);
  game.Fire<CustomerServedEvent>(1);
  EXPECT_EQ(game.Rush(CustomerRush).GetScore(), score + 1);

  game.Do("console switch-world USWorld");
  game.SetClock("2026-01-06 20:59:59");  // it ends on the way
  game.Do("run 8");
  EXPECT_THAT(game.Running(), IsEmpty());
  HoldBackRewards(game);
  game.Get<IUICanvasManager>().CloseAllCanvases(true);
  game.Do("run 3");
  game.Tap(go);
  EXPECT_EQ(game.Balance("BT"), tickets + 2);
}

TEST(Rushes, InviteOnceAlsoWhoLeftBeforeTheyCould) {
  Week game("2026-01-05 10:00:00");
  EXPECT_FALSE(game.IsPopupOpen());
  for (bool isNews : {true, false}) {
    game.ComeBack(hour);
    HoldBackRewards(game);
    game.Do("run 43");  // what greeted him is some time ago
    EXPECT_EQ(game.IsPopupOpen(), isNews);
  }
}

TEST(Rushes, DoNotInviteWhoHasLookedForHimself) {
  Week game("2026-01-04 22:00:00");
  game.ComeBack(12 * hour);
  HoldBackRewards(game);
  game.Do("run 5");
  game.Tap("Right/CustomerRush");
  game.Do("run 1");
  game.Tap(popup + "/Panel/Close");
  game.Do("run 45");
  EXPECT_FALSE(game.IsPopupOpen());
}

TEST(Rushes, ATimerOfAnEarlierCalendarClearsItsRushes) {
  Week game("2026-01-05 10:00:00");
  auto& records = game.Get<const PersistentUniverseStateData>().persistentWeeklyEventData;
  const_cast<PersistentWeeklyEventData&>(*records.Find(CookRush)).started = true;
  game.Get<IPersistentTimelineEventManager>().RegisterPersistentEvent("EVENT_TIMER@OldEvent@0", Utc::duration(0),
                                                                      "OldEvent", "EventTimer", {}, true);
  EXPECT_FALSE(records.Find(CookRush)->started);
  EXPECT_TRUE(records.Find(CustomerRush)->started);
}

TEST(Rushes, AGraphCanWaitForAnotherRushAndThePlayerKeepsHisCalendar) {
  TemporaryFolder content;
  content.write("graphs/FG_Patient.json", R"({"flowGraph": {"steps": [{
      "node": "IfNode", "condition": {"node": "IsStartedEventNode", "eventId": "CutRush"},
      "True": [{"node": "TryTriggerEventAgainNode", "eventId": "CutRush"}],
      "False": [{"node": "WeeklyRushEventsNode", "isStarted": true, "eventData": "CutRushEventDataA"}]}]}})");
  auto writeCalendars = [&](const std::string& first) {
    content.write("scenes/restaurant/WeeklyEvents.json", R"({"components": {
        "EventTimerInstaller": {}, "WeeklyEventsInstaller": {}, "CalendarInstaller": {"timerSets": [)" +
                                                             first + R"(
        {"name": "Crowded", "graphTriggers": [
          {"identifier": "CustomerRush", "startTime": "09:00", "endTime": "11:00", "startEventGraph": "FG_CustomerRush"},
          {"identifier": "CutRush", "startTime": "10:00", "endTime": "12:00", "startEventGraph": "FG_Patient"}]}]}}})");
  };
  writeCalendars("");
  Week game("2026-01-04 09:30:00", {.content = {content.path()}});
  game.SetClock("2026-01-04 10:59:55");
  EXPECT_THAT(game.Running(), ElementsAre(HasSubstr("CustomerRush")));
  game.Do("run 10.5");
  EXPECT_THAT(game.Running(), ElementsAre(HasSubstr("CutRush")));

  writeCalendars(R"({"$extends": "calendars/DefaultEvents.json"},)");
  game.ComeBack(7 * day - 2 * hour + 60);
  EXPECT_THAT(game.Running(), ElementsAre(HasSubstr("CustomerRush")));
}

TEST(Rushes, TheWeekendWaitsForTheFirstTutorials) {
  Week game("2026-01-11 22:00:00", {.tutorials = Tutorials::On});
  EXPECT_THAT(toJson(game.Do("console offers")), HasSubstr("Weekend NotOffered"));
  game.Get<ITutorialController>().CompleteTutorial("T_Map");
  game.Do("run 5.2");
  EXPECT_THAT(toJson(game.Do("console offers")), HasSubstr("Weekend Offered"));
}

TEST(Rushes, ThePlayerLetsTheWeekendsOfferComeFirst) {
  Week game("2026-01-11 22:00:00");
  EXPECT_THAT(game.Do("play 1")["purchases"].items(), IsEmpty()) << "its popup would come between his taps";
  EXPECT_THAT(game.Signals("ShopOfferProgressionEvent"), testing::Not(IsEmpty()));
}

TEST(Rushes, ThePlayerJoinsAndCollects) {
  Week game("2026-01-05 10:00:00");
  EXPECT_THAT(toJson(game.Do("play 8")), HasSubstr("joined a rush"));
  game.Fire<CustomerServedEvent>(150);
  game.Do("play 8");
  EXPECT_THAT(game.Rush(CustomerRush).GetRewardStates(), ElementsAre(2, 0, 0));
}

}  // namespace
}  // namespace ladle::world
