#pragma once
#include "kernel/clock.hpp"

namespace ladle {

/// A VirtualClock for devices that sleep: time can also pass without a frame. Nobody sees it before the next tick().
class SleepyClock final : public Clock {
 public:
  explicit SleepyClock(Utc start = VirtualClock().utc()) : utc_(start) {}
  Utc utc() const override { return utc_; }
  std::chrono::minutes zone() const override { return zone_; }
  double stopwatch() const override { return unscaledTime() + std::chrono::duration<double>(slept_).count(); }

  void sleep(Utc::duration time) { slept_ += time; }
  /// The player sets the device's clock: no time passes.
  void setUtc(Utc now) { utc_ = now; }
  void setZone(std::chrono::minutes zone) { zone_ = zone; }

 private:
  double advance() override {
    const Utc::duration passed = slept_ + Utc::duration(1'000'000 * (frame() + 1) / 60);
    utc_ += passed - shown_;
    shown_ = passed;
    return 1.0 / 60;
  }

  Utc utc_;
  std::chrono::minutes zone_{0};
  Utc::duration slept_{0}, shown_{0};  // both since the clock was made; the calendar's includes the frames
};

}  // namespace ladle
