#pragma once
#include <string>
#include <vector>

#include "kernel/clock.hpp"
#include "kernel/describe.hpp"

/// Windows of the local calendar that open again and again, and where a moment stands to them.
namespace ladle::zeph::inline event_timer {

enum class DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };
ENUM(DayOfWeek, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday)

enum class EventTimerType { WeeklyEventTimer, MonthlyEventTimer, AnnualEventTimer, DynamicEventTimer };
ENUM(EventTimerType, WeeklyEventTimer, MonthlyEventTimer, AnnualEventTimer, DynamicEventTimer)

/// One window. Its type says which of the days count.
struct EventTimer {
  std::string identifier;
  EventTimerType eventTimerType = EventTimerType::WeeklyEventTimer;
  DayOfWeek startDayOfWeek = DayOfWeek::Sunday;
  int startDayOfMonth = 1;
  std::string startDate{}, startTime{};  // "24/12", and "18:00" or "18:00:00"
  DayOfWeek endDayOfWeek = DayOfWeek::Sunday;
  int endDayOfMonth = 1;
  std::string endDate{}, endTime{};
  int duration = 0;               // hours of a dynamic one
  std::string startEventGraph{};  // runs at both edges
  DESCRIBED(EventTimer);
};

struct EventTimerData {
  std::string name;
  std::vector<EventTimer> graphTriggers;
  DESCRIBED(EventTimerData);
};

/// The opening of a window that is closed, or the closing of one that is open.
struct NextDate {
  Local date;
  bool isStartDate = true;
  bool operator==(const NextDate&) const = default;
};

using TimeOfDay = std::chrono::seconds;
/// Throws std::invalid_argument for what is no "18:00" or "18:00:00".
TimeOfDay ParseTimeOfDay(const std::string& text);

template <class Day>
class IEventTimer {
 public:
  virtual ~IEventTimer() = default;
  virtual NextDate Check(Day startDay, Day endDay, TimeOfDay startTime, TimeOfDay endTime, Local now) const = 0;
};

/// May reach over the week's end. With the same day twice it lies within that day.
class WeeklyEventTimer final : public IEventTimer<DayOfWeek> {
 public:
  NextDate Check(DayOfWeek startDay, DayOfWeek endDay, TimeOfDay startTime, TimeOfDay endTime,
                 Local now) const override;
};

/// Lies within one month. In one that is too short it comes earlier, and keeps its length if it can.
class MonthlyEventTimer final : public IEventTimer<int> {
 public:
  NextDate Check(int startDay, int endDay, TimeOfDay startTime, TimeOfDay endTime, Local now) const override;
};

/// May reach over the new year. Where its last day does not exist it comes earlier. Throws for a text that is no date.
class AnnualEventTimer final : public IEventTimer<std::string> {
 public:
  NextDate Check(std::string startDay, std::string endDay, TimeOfDay startTime, TimeOfDay endTime,
                 Local now) const override;
};

/// Opens once, and has no second day or time. Afterwards its next opening is the earliest date there is.
class DynamicEventTimer final : public IEventTimer<Local> {
 public:
  NextDate Check(Local start, Local, TimeOfDay duration, TimeOfDay, Local now) const override;
};

}  // namespace ladle::zeph::inline event_timer
