/*
 * Computes when a window opens or closes next, seen from a given local time. The weekly, monthly
 * and annual checks each describe their window for a given turn, and NextEdge tries the turns in
 * order until one has an edge after now. A dynamic window has a single turn and is compared
 * directly. Days that a month lacks are moved by Overhang and DayIn.
 */
#include "foundation/calendar/event_timers.hpp"

#include <algorithm>
#include <stdexcept>

#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::zeph::inline event_timer {

CLASS_SPACE("ZephPlugins.ZephEventTimer")

FIELDS(EventTimer, identifier, eventTimerType, startDayOfWeek, startDayOfMonth, startDate, startTime, endDayOfWeek,
       endDayOfMonth, endDate, endTime, duration, startEventGraph)
FIELDS(EventTimerData, name, graphTriggers)

using namespace std::chrono;

namespace {

struct Window {
  Local start, end;
};

/// `windowOf` answers the window that opens so many weeks, months or years after the present one.
template <class WindowOf>
NextDate NextEdge(Local now, WindowOf windowOf) {
  // Starts one turn back because that window may still be open: on a Sunday, one from Saturday to
  // Monday opened in turn -1, while turn 0 opens next Saturday. An end is exclusive, so at that
  // very moment the search goes on.
  for (int turn = -1;; ++turn) {
    const Window window = windowOf(turn);
    if (now < window.start) return {window.start, true};
    if (now < window.end) return {window.end, false};
  }
}

/// None unless all parts are numbers, and none is negative.
std::vector<int> NumbersOf(const std::string& text, char separator) {
  std::vector<int> numbers;
  for (std::string_view part : split(text, separator)) {
    const std::optional<int> number = fromText<int>(part);
    // One bad part empties the whole result, which callers notice by the number of parts.
    if (!number || *number < 0) return {};
    numbers.push_back(*number);
  }
  return numbers;
}

month_day ParseDayAndMonth(const std::string& text) {
  const std::vector<int> parts = NumbersOf(text, '/');
  if (parts.size() != 2) throw std::invalid_argument("\"" + text + "\" is no day and month, such as 24/12");
  // The day is held only against 31, so 29/2 passes here and is fitted to the year later.
  if (parts[0] < 1 || parts[0] > 31 || parts[1] < 1 || parts[1] > 12)
    throw std::out_of_range("there is no date " + text);
  return month(unsigned(parts[1])) / parts[0];
}

/// By how much the month is too short for that day.
days Overhang(year_month month, int day) {
  // Day 31 gives 1 in April and 3 in a February of 28 days; a day that exists gives 0.
  return days(std::max(0, day - int(unsigned((month / last).day()))));
}

/// Its last one if it has no such day.
local_days DayIn(year_month month, int day) {
  return local_days(month / 1) + days(day - 1) - Overhang(month, day);
}

}  // namespace

TimeOfDay ParseTimeOfDay(const std::string& text) {
  std::vector<int> parts = NumbersOf(text, ':');
  if (parts.size() == 2) parts.push_back(0);
  if (parts.size() != 3 || parts[0] > 23 || parts[1] > 59 || parts[2] > 59)
    throw std::invalid_argument("\"" + text + "\" is no time of day, such as 18:00");
  return hours(parts[0]) + minutes(parts[1]) + seconds(parts[2]);
}

NextDate WeeklyEventTimer::Check(DayOfWeek startDay, DayOfWeek endDay, TimeOfDay startTime, TimeOfDay endTime,
                                 Local now) const {
  const weekday first{unsigned(startDay)}, last{unsigned(endDay)};
  const local_days today = floor<days>(now);
  return NextEdge(now, [&](int turn) {
    // Weekday differences wrap to 0 through 6, so turn 0 opens today or up to six days ahead.
    const local_days opening = today + (first - weekday(today)) + weeks(turn);
    return Window{opening + startTime, opening + (last - first) + endTime};
  });
}

NextDate MonthlyEventTimer::Check(int startDay, int endDay, TimeOfDay startTime, TimeOfDay endTime, Local now) const {
  const year_month_day today(floor<days>(now));
  return NextEdge(now, [&](int turn) {
    const year_month month = today.year() / today.month() + months(turn);
    // The opening moves by as many days as the end loses: 28 to 31 becomes 27 to 30 in April. If
    // that would put it before day 1, the start day stays: 2 to 31 becomes 2 to 28 in a short
    // February.
    const int cut = int(Overhang(month, endDay).count());
    return Window{DayIn(month, cut < startDay ? startDay - cut : startDay) + startTime, DayIn(month, endDay) + endTime};
  });
}

NextDate AnnualEventTimer::Check(std::string startDay, std::string endDay, TimeOfDay startTime, TimeOfDay endTime,
                                 Local now) const {
  const month_day first = ParseDayAndMonth(startDay), last = ParseDayAndMonth(endDay);
  const int firstDay = int(unsigned(first.day())), lastDay = int(unsigned(last.day()));
  return NextEdge(now, [&](int turn) {
    const year opens = year_month_day(floor<days>(now)).year() + years(turn);
    // An end before the start in the calendar belongs to the next year: 24/12 to 6/1 closes in the
    // January after it opens.
    const year_month closes = (last < first ? opens + years(1) : opens) / last.month();
    // From 27/2 to 29/2 in a common year the overhang is 1, so it opens on the 26th and closes on
    // the 28th.
    return Window{DayIn(opens / first.month(), firstDay) - Overhang(closes, lastDay) + startTime,
                  DayIn(closes, lastDay) + endTime};
  });
}

NextDate DynamicEventTimer::Check(Local start, Local, TimeOfDay duration, TimeOfDay, Local now) const {
  if (now < start) return {start, true};
  if (now < start + duration) return {start + duration, false};
  // No edge is left; EventTimerSystem::Decide recognizes this date.
  return {Local::min(), true};
}

}  // namespace ladle::zeph::inline event_timer
