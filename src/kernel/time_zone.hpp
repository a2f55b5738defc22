#pragma once
#include "kernel/clock.hpp"

namespace ladle {

/// When the clock will show that time, though summer time may begin or end before. Only the device knows of that: a
/// clock that is set to another zone than the device's stays in it.
Utc momentOf(Local time, const Clock& clock);

/// How far the device's calendar is ahead of universal time at that moment.
std::chrono::minutes deviceZoneAt(Utc moment);

}  // namespace ladle
