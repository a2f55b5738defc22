#include "kernel/clock.hpp"

#include <algorithm>
#include <cmath>

#include "kernel/time_zone.hpp"

namespace ladle {

void Clock::tick() {
  unscaledDelta_ = advance();
  unscaledTime_ += unscaledDelta_;
  delta_ = unscaledDelta_ * scale_;
  time_ += delta_;
  ++frame_;
  Utc now = utc();
  if (now < seen_) setBack_ += seen_ - now;
  seen_ = now;
}

Utc Clock::steadyUtc() const {
  return std::max(utc(), seen_) + setBack_;
}

DeviceClock::DeviceClock() : last_(stopwatch()) {}

Utc DeviceClock::utc() const {
  return std::chrono::time_point_cast<std::chrono::microseconds>(std::chrono::system_clock::now());
}

std::chrono::minutes DeviceClock::zone() const {
  return deviceZoneAt(utc());
}

double DeviceClock::stopwatch() const {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

double DeviceClock::advance() {
  double now = stopwatch();
  double passed = std::min(now - last_, 1.0 / 3);
  last_ = now;
  return passed;
}

VirtualClock::VirtualClock(Utc start, double step) : utc_(start), step_(step) {}

double VirtualClock::advance() {
  double micros = step_ * 1e6 + rest_;
  auto whole = std::floor(micros);
  rest_ = micros - whole;
  utc_ += std::chrono::microseconds(static_cast<long>(whole));
  return step_;
}

}  // namespace ladle
