#pragma once
#include "kernel/clock.hpp"

namespace ladle::inline data {
enum class WeeklyEventType;
}

namespace ladle::world {

/// Hears from the calendar when each rush next opens or closes, to tell a player who is away.
class IRushEventsNotifier {
 public:
  virtual ~IRushEventsNotifier() = default;
  /// Replaces what it was told of that rush before.
  virtual void SetRushEventNotification(WeeklyEventType type, Utc nextTime, bool isStartDate) = 0;
};

}  // namespace ladle::world
