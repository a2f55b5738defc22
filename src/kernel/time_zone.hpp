#pragma once
#include <optional>
#include <string>

#include "kernel/clock.hpp"

namespace ladle {

/// When the clock will show that time, though summer time may begin or end before. Only the device knows of that: a
/// clock that is set to another zone than the device's stays in it.
Utc momentOf(Local time, const Clock& clock);

/// How far the device's calendar is ahead of universal time at that moment.
std::chrono::minutes deviceZoneAt(Utc moment);

/// Puts the device into a time zone for as long as it lives: "Europe/Berlin", or rules as the variable TZ takes them.
class DeviceZone {
 public:
  explicit DeviceZone(const std::string& zone);
  DeviceZone(const DeviceZone&) = delete;
  ~DeviceZone();

 private:
  std::optional<std::string> before_;
};

}  // namespace ladle
