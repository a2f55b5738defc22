/*
 * Converts local times to universal ones by the C library's zone rules; DeviceZone changes those
 * rules for the whole process through TZ and restores them when it ends.
 */
#include "kernel/time_zone.hpp"

#include <cstdlib>
#include <ctime>

namespace ladle {

Utc momentOf(Local time, const Clock& clock) {
  const Utc shown(time.time_since_epoch()), unchanged = shown - clock.zone();
  if (clock.zone() != deviceZoneAt(clock.utc())) return unchanged;
  const std::chrono::minutes zone = deviceZoneAt(unchanged);
  // With clocks going from 02:00 to 03:00, 02:30 read with the new offset lands before the change,
  // where the old one holds. The old offset is then kept, which shows 03:30.
  const bool isSkipped = deviceZoneAt(shown - zone) != zone;  // the clocks leap over it
  return isSkipped ? unchanged : shown - zone;
}

std::chrono::minutes deviceZoneAt(Utc moment) {
  const std::time_t seconds = std::chrono::floor<std::chrono::seconds>(moment).time_since_epoch().count();
  std::tm local{};
  localtime_r(&seconds, &local);
  return std::chrono::minutes(local.tm_gmtoff / 60);
}

DeviceZone::DeviceZone(const std::string& zone) {
  // Copied, because setenv may invalidate the pointer from getenv.
  if (const char* before = std::getenv("TZ")) before_ = before;
  setenv("TZ", zone.c_str(), 1);
  tzset();
}

DeviceZone::~DeviceZone() {
  before_ ? setenv("TZ", before_->c_str(), 1) : unsetenv("TZ");
  tzset();
}

}  // namespace ladle
