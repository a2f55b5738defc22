#include "kernel/clock.hpp"

#include <algorithm>
#include <cmath>
#include <ctime>
#include <utility>

#include "kernel/time_zone.hpp"

namespace ladle {

static Utc::duration microseconds(double seconds) {
  return Utc::duration(std::llround(seconds * 1e6));
}

void Clock::tick() {
  unscaledDelta_ = advance();
  unscaledTime_ += unscaledDelta_;
  delta_ = unscaledDelta_ * scale_;
  time_ += delta_;
  // The calendar counts once, and then the stopwatch, which nobody can set.
  const Utc watch{microseconds(stopwatch())};
  if (++frame_ == 1) watchStart_ = utc() - watch;
  seen_ = watch + watchStart_;
}

Utc Clock::steadyUtc() const {
  return frame_ > 0 ? seen_ : utc();
}

DeviceClock::DeviceClock() : last_(stopwatch()) {}

/// Of the frame, also when it ends only after the computer has slept.
Utc DeviceClock::utc() const {
  const auto now = std::chrono::time_point_cast<std::chrono::microseconds>(std::chrono::system_clock::now());
  return now - microseconds(stopwatch() - last_);
}

std::chrono::minutes DeviceClock::zone() const {
  return deviceZoneAt(utc());
}

/// It goes on while the computer sleeps.
double DeviceClock::stopwatch() const {
  std::timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

double DeviceClock::advance() {
  tzset();  // or nobody hears that the player has travelled
  const double now = stopwatch(), passed = std::min(now - last_, isThorough() ? thoroughFrame : 1.0 / 3);
  last_ = isThorough() ? last_ + passed : now;
  return passed;
}

VirtualClock::VirtualClock(Utc start, double step) : utc_(start), step_(step) {}

double VirtualClock::advance() {
  const Utc::duration passed = slept_ + microseconds(unscaledTime() + step_);
  utc_ += passed - std::exchange(shown_, passed);
  return step_;
}

}  // namespace ladle
