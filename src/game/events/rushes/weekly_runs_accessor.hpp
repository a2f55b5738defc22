#pragma once
#include <optional>

#include "flow/interfaces/persistent_data_store_controller.hpp"
#include "game/events/rushes/data/weekly_event_data.hpp"
#include "kernel/clock.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

class QuorEventTimerAccessor;

/// Remembers three weeks of an event: the last in which it ran, gave something, and invited the player. So a clock that
/// is set back brings nothing twice. All are variables of the universe's save. Questions are about the
/// window that is open now.
class WeeklyRunsAccessor final {
 public:
  INJECTED(WeeklyRunsAccessor, (const QuorEventTimerAccessor& calendar, zeph::IPersistentDataStoreController& store))
      : calendar_(calendar), store_(store) {}

  void NoteRun(WeeklyEventType type);
  /// The run that was noted last has given the player something.
  void NoteGain(WeeklyEventType type);
  void NoteInvitation(WeeklyEventType type);

  bool IsLatestRun(WeeklyEventType type) const;
  /// It has given him something, or a later one has.
  bool IsSpent(WeeklyEventType type) const;
  bool IsInvited(WeeklyEventType type) const;

 private:
  void NoteOpenWindow(WeeklyEventType type, const char* variable);
  bool IsOpenWindow(WeeklyEventType type, const char* variable) const;
  /// By how much the window that this variable names closes later than the open one.
  std::optional<Utc::duration> LeadOf(WeeklyEventType type, const char* variable) const;

  const QuorEventTimerAccessor& calendar_;
  zeph::IPersistentDataStoreController& store_;
};

}  // namespace ladle::world::inline accessors
