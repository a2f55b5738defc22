/*
 * Checks how timers find the next opening or closing date of recurring windows, and how the timer
 * system reports such dates in universal time. The weekly, monthly and annual tests feed tables of
 * cases to Try, which asks a checker with a local time and compares the answer as text. The last
 * test runs the whole system on a virtual clock in a zone five hours ahead and records what it
 * announces.
 */
#include "foundation/calendar/event_timers.hpp"

#include <gmock/gmock.h>

#include "foundation/calendar/event_timer_system.hpp"
#include "kernel/loop.hpp"
#include "kernel/text.hpp"

namespace ladle::zeph {
namespace {

using namespace std::chrono_literals;
using enum DayOfWeek;
using testing::ElementsAre;

// Takes "2026-01-07 12:00", adds the seconds the parser wants and uses the result as local time
// without shifting it. The text must be a valid date, as the parsed value is used unchecked.
Local At(const std::string& time) {
  return Local(parseDate(time + ":00")->time_since_epoch());
}

std::string Told(Utc date, bool isStartDate) {
  // Sixteen characters keep the date, the hour and the minute: "2026-01-09T10:00" becomes
  // "2026-01-09 10:00".
  return (isStartDate ? "opens " : "closes ") + replaceAll(isoText(date).substr(0, 16), "T", " ");
}

// Day is whatever the timer counts in: a day of the week, a day of the month or a text such as
// "20/02". Now is local time, and next is written the way Told writes it.
template <class Day>
struct Case {
  Day first, last;
  const char *now, *next;
};

/// All windows open at 10:00 and close at 12:00.
template <class Day>
void Try(const IEventTimer<Day>& timer, std::vector<Case<Day>> cases) {
  for (auto& [first, last, now, next] : cases) {
    const NextDate found = timer.Check(first, last, 10h, 12h, At(now));
    // The date found is local. Wrapping it as Utc only lets Told print it; no hours are added or
    // taken away.
    EXPECT_EQ(Told(Utc(found.date.time_since_epoch()), found.isStartDate), next) << "at " << now;
  }
}

TEST(EventTimers, Weekly) {  // the 5th is a Monday
  // The start belongs to the window and the end does not: at 10:00 on the 9th the answer is
  // already the closing date, at 12:00 on the 12th it is the next opening. Monday to Monday is a
  // window of two hours, not of a week.
  Try(WeeklyEventTimer(), {{Friday, Monday, "2026-01-07 12:00", "opens 2026-01-09 10:00"},
                           {Friday, Monday, "2026-01-09 09:59", "opens 2026-01-09 10:00"},
                           {Friday, Monday, "2026-01-09 10:00", "closes 2026-01-12 12:00"},
                           {Friday, Monday, "2026-01-11 23:00", "closes 2026-01-12 12:00"},
                           {Friday, Monday, "2026-01-12 11:59", "closes 2026-01-12 12:00"},
                           {Friday, Monday, "2026-01-12 12:00", "opens 2026-01-16 10:00"},
                           {Monday, Monday, "2026-01-05 11:00", "closes 2026-01-05 12:00"},
                           {Monday, Monday, "2026-01-05 12:00", "opens 2026-01-12 10:00"}});
}

TEST(EventTimers, Monthly) {
  // In a month too short for the last day, the window ends on the month's last day and its start
  // moves back by as many days. So 29 to 31 becomes 28 to 30 in April and 26 to 28 in February
  // 2026, but stays as it is in May.
  Try(MonthlyEventTimer(), {{10, 12, "2026-01-11 00:00", "closes 2026-01-12 12:00"},
                            {10, 12, "2026-12-12 12:00", "opens 2027-01-10 10:00"},
                            {29, 31, "2026-04-01 00:00", "opens 2026-04-28 10:00"},
                            {29, 31, "2026-04-28 10:00", "closes 2026-04-30 12:00"},
                            {29, 31, "2026-04-30 13:00", "opens 2026-05-29 10:00"},
                            {29, 31, "2026-01-31 13:00", "opens 2026-02-26 10:00"},
                            {1, 31, "2026-02-01 10:00", "closes 2026-02-28 12:00"}});
}

TEST(EventTimers, Annual) {
  // Dates are day/month. Without a 29 February the window from the 20th to the 29th moves to the
  // 19th to the 28th. One that spans New Year belongs to the year it began in: on 2 January 2027
  // it is still open, and after its end the next opens in December 2027.
  Try(AnnualEventTimer(), {{"20/02", "29/02", "2028-02-20 10:00", "closes 2028-02-29 12:00"},
                           {"20/02", "29/02", "2026-01-01 00:00", "opens 2026-02-19 10:00"},
                           {"29/02", "03/03", "2026-01-01 00:00", "opens 2026-02-28 10:00"},
                           {"20/12", "05/01", "2026-12-25 00:00", "closes 2027-01-05 12:00"},
                           {"20/12", "05/01", "2027-01-02 00:00", "closes 2027-01-05 12:00"},
                           {"20/12", "05/01", "2027-01-05 12:00", "opens 2027-12-20 10:00"}});
  EXPECT_THROW(AnnualEventTimer().Check("May", "01/06", {}, {}, {}), std::invalid_argument);
  // Has the right form but names month 13, hence a different exception than for "May", which is no
  // day/month at all.
  EXPECT_THROW(AnnualEventTimer().Check("01/13", "01/06", {}, {}, {}), std::out_of_range);
  EXPECT_THROW(ParseTimeOfDay("6 pm"), std::invalid_argument);
}

// Turns the announcements of the system into lines of text, and makes the methods named in its
// using declaration callable from the test.
struct Recorder final : EventTimerSystem {
  Recorder(EventTimerData timers, const EventTimerCheckers& checkers) : EventTimerSystem(timers, checkers) {}
  void OnNextDateDecided(const std::string& name, Utc date, bool isStartDate, CheckPurpose purpose) override {
    // Utc::min() stands for a window that will not come again, so it must not be printed as a
    // date.
    const std::string next = date == Utc::min() ? "is over" : Told(date, isStartDate);
    told.push_back(name + " " + next + (purpose.isTryTriggerAgain ? " again" : ""));
  }
  using EventTimerSystem::CheckDynamicTimer, EventTimerSystem::CheckEventTimers, EventTimerSystem::OnDispose,
      EventTimerSystem::TryTriggerEventAgain;
  std::vector<std::string> told;
};

TEST(EventTimerSystem, DecidesInUniversalTime) {
  Loop loop{std::make_unique<VirtualClock>()};  // Monday, 10:00
  // With UTC at 10:00 the local time is 15:00. Tea, open from 14:00 to 16:30 local time, therefore
  // closes at 11:30 UTC.
  static_cast<VirtualClock&>(loop.clock()).setZone(5h);
  const EventTimer tea{.identifier = "tea",
                       .startDayOfWeek = Monday,
                       .startTime = "14:00",
                       .endDayOfWeek = Monday,
                       .endTime = "16:30:00"};
  const EventTimer sale{.identifier = "sale", .eventTimerType = EventTimerType::DynamicEventTimer, .duration = 2};
  const WeeklyEventTimer weekly;
  const MonthlyEventTimer monthly;
  const AnnualEventTimer annual;
  const DynamicEventTimer dynamic;
  auto system = makeOwned<Recorder>(EventTimerData{"set", {sale, tea}},
                                    EventTimerCheckers(loop.clock(), weekly, monthly, annual, dynamic));

  // Announces tea but not sale, although sale comes first in the set: a dynamic timer has no start
  // until CheckDynamicTimer is given one.
  system->CheckEventTimers();
  // The sale lasts two hours and it is 15:00 local time. A start at 16:00 is still to come (11:00
  // UTC), one at 14:00 closes at 16:00 (11:00 UTC too), and one at 13:00 ended at this very moment
  // and counts as over.
  for (const char* start : {"2026-01-05 16:00", "2026-01-05 14:00", "2026-01-05 13:00"})
    system->CheckDynamicTimer("sale", At(start), true);
  EXPECT_THROW(system->CheckDynamicTimer("tea", {}, true), std::out_of_range);
  // The two requests, five seconds apart, lead to a single line with "again" in the whole run,
  // including the ten seconds after OnDispose.
  system->TryTriggerEventAgain(tea);
  loop.run(5);
  system->TryTriggerEventAgain(tea);
  loop.run(6);
  system->OnDispose();
  loop.run(10);
  EXPECT_THAT(system->told,
              ElementsAre("tea closes 2026-01-05 11:30", "sale opens 2026-01-05 11:00", "sale closes 2026-01-05 11:00",
                          "sale is over", "tea closes 2026-01-05 11:30 again"));
}

}  // namespace
}  // namespace ladle::zeph
