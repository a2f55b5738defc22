#pragma once
#include <algorithm>
#include <chrono>

namespace ladle::world::inline ui {

/// A bar of time is never quite empty.
inline int TimeBarPercent(double share) {
  return int(std::clamp(share, 0.1, 1.0) * 100);
}

/// That of the manager is full while she stays for a week or more.
inline int ManagerBarPercent(std::chrono::microseconds remaining) {
  return TimeBarPercent(std::chrono::duration<double>(remaining) / std::chrono::weeks(1));
}

}  // namespace ladle::world::inline ui
