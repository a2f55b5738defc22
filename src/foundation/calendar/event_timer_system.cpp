/*
 * Works out the next edge of each timer and hands it as UTC to OnNextDateDecided, which a derived
 * class supplies. Weekly, monthly and annual timers go from CheckTimer through Check to Decide.
 * Dynamic ones enter by CheckDynamicTimer, since their start comes from the caller and not from
 * the data. The clock is read anew for each calculation.
 */
#include "foundation/calendar/event_timer_system.hpp"

#include <ranges>
#include <stdexcept>

#include "engine/scene/scene_installer.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/time_zone.hpp"
#include "kernel/waits.hpp"

namespace ladle::zeph::inline event_timer {

class EventTimerInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bind<WeeklyEventTimer>();
    container.bind<MonthlyEventTimer>();
    container.bind<AnnualEventTimer>();
    container.bind<DynamicEventTimer>();
    container.bind<EventTimerCheckers>();
  }

 private:
  DESCRIBED(EventTimerInstaller);
};

FIELDS(EventTimerInstaller)

void EventTimerSystem::CheckEventTimers() {
  for (const EventTimer& timer : eventTimerData_.graphTriggers) CheckTimer(timer, {});
}

void EventTimerSystem::CheckTimer(const EventTimer& timer, CheckPurpose purpose) {
  if (timer.eventTimerType != EventTimerType::DynamicEventTimer) Decide(timer, Check(timer), purpose);
}

void EventTimerSystem::CheckDynamicTimer(const std::string& identifier, Local startDate, bool shouldCallGraph) {
  // Searched from the back, so where several dynamic timers share an identifier the last one
  // counts.
  for (const EventTimer& timer : eventTimerData_.graphTriggers | std::views::reverse) {
    if (timer.eventTimerType != EventTimerType::DynamicEventTimer || timer.identifier != identifier) continue;
    const std::chrono::hours length(timer.duration);
    return Decide(timer, checkers_.dynamic.Check(startDate, {}, length, {}, checkers_.clock.local()),
                  {shouldCallGraph});
  }
  throw std::out_of_range("there is no dynamic timer " + identifier);
}

NextDate EventTimerSystem::Check(const EventTimer& timer) const {
  const TimeOfDay from = ParseTimeOfDay(timer.startTime), to = ParseTimeOfDay(timer.endTime);
  const Local now = checkers_.clock.local();
  switch (timer.eventTimerType) {
    case EventTimerType::WeeklyEventTimer:
      return checkers_.weekly.Check(timer.startDayOfWeek, timer.endDayOfWeek, from, to, now);
    case EventTimerType::MonthlyEventTimer:
      return checkers_.monthly.Check(timer.startDayOfMonth, timer.endDayOfMonth, from, to, now);
    case EventTimerType::AnnualEventTimer:
      return checkers_.annual.Check(timer.startDate, timer.endDate, from, to, now);
    // CheckTimer holds dynamic timers back, so this meets only values outside the enum.
    default:
      throw std::out_of_range("the timer " + timer.identifier + " is of no known type");
  }
}

void EventTimerSystem::Decide(const EventTimer& timer, NextDate next, CheckPurpose purpose) {
  // Local::min() marks a dynamic window that is over. It is mapped straight to Utc::min(), so that
  // no zone offset is applied to the lowest value and receivers can compare with it exactly.
  const Utc date = next.date == Local::min() ? Utc::min() : momentOf(next.date, checkers_.clock);
  OnNextDateDecided(timer.identifier, date, next.isStartDate, purpose);
}

// The timer is taken by value because the coroutine outlives the call, and the caller's reference
// may be gone after the wait.
Task<> EventTimerSystem::CheckLater(EventTimer timer, CancelToken token) {
  co_await seconds(10, token);
  CheckTimer(timer, {.isTryTriggerAgain = true});
}

}  // namespace ladle::zeph::inline event_timer
