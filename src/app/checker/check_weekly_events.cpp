// Every calendar can be read, and every weekly event be run and paid.
#include <algorithm>
#include <set>

#include "app/checker/rules.hpp"
#include "foundation/calendar/event_timers.hpp"
#include "game/events/rushes/data/weekly_event_data.hpp"

namespace ladle {
namespace {

// Checks one calendar, timer by timer. A timer that fails is reported and the next one still gets
// its turn.
void checkCalendar(Rules& rules, const std::string& address) {
  zeph::EventTimerData calendar;
  if (!rules.read(calendar, address)) return;
  const JsonNode& text = rules.text(address);
  rules.need(address == "calendars/" + calendar.name + ".json", text, "a calendar's file bears its name");
  std::set<std::string> seen;
  for (const zeph::EventTimer& timer : calendar.graphTriggers) {
    // The set is reached only for names that are weekly events, so an unknown name is not
    // recorded. A second window for the same event fails at the insertion.
    rules.need(parseEnum<WeeklyEventType>(timer.identifier) && seen.insert(timer.identifier).second, text,
               timer.identifier + " is no weekly event, or has two windows");
    rules.file("graphs/" + timer.startEventGraph + ".json", text);
    // The start and end times of a dynamic timer are not parsed, so it leaves before them, but
    // after its graph has been checked.
    if (timer.eventTimerType == zeph::EventTimerType::DynamicEventTimer) continue;
    // Malformed times and dates are told by exceptions; catching them here turns each into an
    // ordinary message and keeps the loop going.
    try {
      const auto from = zeph::ParseTimeOfDay(timer.startTime), to = zeph::ParseTimeOfDay(timer.endTime);
      if (timer.eventTimerType == zeph::EventTimerType::AnnualEventTimer)
        zeph::AnnualEventTimer().Check(timer.startDate, timer.endDate, from, to, {});
    } catch (const std::exception& failure) {
      rules.need(false, text, failure.what());
    }
  }
}

void checkEvent(Rules& rules, const std::string& address) {
  WeeklyEventData data;
  if (!rules.read(data, address)) return;
  const JsonNode& text = rules.text(address);
  rules.need(address == "weekly-events/" + data.name + ".json", text, "a weekly event's file bears its name");
  // An event that is no rush needs only the file of its offer; buttons, thresholds and rewards are
  // for rushes.
  if (!data.event.IsRushEvent()) return rules.file("offers/" + data.event.offerID + ".json", text);

  rules.prefab(data.event.buttonPrefabAddress, text);
  rules.need(data.event.thresholds.size() == WeeklyEvent::ThresholdCount, text, "a rush has three thresholds");
  // Starting from 0 makes the first goal positive, and each later goal must exceed the one before:
  // 50, 100, 100 fails at the third.
  int previous = 0;
  for (const EventThreshold& threshold : data.event.thresholds) {
    rules.need(threshold.goalValue > std::exchange(previous, threshold.goalValue), text, "a rush's goals rise");
    for (const CurrencyValue& reward : threshold.reward)
      rules.need(std::ranges::count(WeeklyEvent::RewardCurrencies, reward.Identifier()) > 0, text,
                 "a rush cannot pay " + reward.Identifier());
  }
}

// The two folders are checked independently: no calendar is matched here with the event files, and
// either folder may be empty.
const Rule weeklyEvents([](Rules& rules) {
  for (const std::string& address : rules.content().list("calendars/")) checkCalendar(rules, address);
  for (const std::string& address : rules.content().list("weekly-events/")) checkEvent(rules, address);
});

}  // namespace
}  // namespace ladle
