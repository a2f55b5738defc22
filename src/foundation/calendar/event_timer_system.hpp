#pragma once
#include "foundation/calendar/event_timers.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline event_timer {

/// The four kinds of windows, and the clock that they are read by.
struct EventTimerCheckers {
  INJECTED(EventTimerCheckers, (const Clock& clock, const WeeklyEventTimer& weekly, const MonthlyEventTimer& monthly,
                                const AnnualEventTimer& annual, const DynamicEventTimer& dynamic))
      : clock(clock), weekly(weekly), monthly(monthly), annual(annual), dynamic(dynamic) {}

  const Clock& clock;
  const WeeklyEventTimer& weekly;
  const MonthlyEventTimer& monthly;
  const AnnualEventTimer& annual;
  const DynamicEventTimer& dynamic;
};

/// What a check hands through to its decision.
struct CheckPurpose {
  bool shouldCallGraph = true;
  bool isTryTriggerAgain = false;
};

/// Finds the next edge of each window of a set, and leaves it to a derived class what follows from that. It keeps
/// nothing. A window that cannot be read throws.
class EventTimerSystem : public Lifetime {
 public:
  virtual ~EventTimerSystem() = default;

 protected:
  EventTimerSystem(EventTimerData timers, const EventTimerCheckers& checkers)
      : eventTimerData_(std::move(timers)), checkers_(checkers) {}

  virtual void OnNextDateDecided(const std::string& identifier, Utc nextDate, bool isStartDate, CheckPurpose) = 0;

  void CheckEventTimers();
  /// Passes over a dynamic one.
  void CheckTimer(const EventTimer& timer, CheckPurpose purpose);
  /// Throws when the set has no dynamic window of that name.
  void CheckDynamicTimer(const std::string& identifier, Local startDate, bool shouldCallGraph);
  /// Checks it again in ten seconds.
  void TryTriggerEventAgain(const EventTimer& timer) { CheckLater(timer, cts_.token()).forget(); }
  void OnDispose() { cts_.cancel(); }

  const EventTimerData eventTimerData_;

 private:
  NextDate Check(const EventTimer& timer) const;
  void Decide(const EventTimer& timer, NextDate next, CheckPurpose purpose);
  Task<> CheckLater(EventTimer timer, CancelToken token);

  EventTimerCheckers checkers_;
  CancelSource cts_;
};

}  // namespace ladle::zeph::inline event_timer
