#pragma once
#include <chrono>
#include <string_view>

namespace ladle {

/// A moment in universal time, to the microsecond.
using Utc = std::chrono::sys_time<std::chrono::microseconds>;
/// The same moment as the device's calendar shows it.
using Local = std::chrono::local_time<std::chrono::microseconds>;

/// Where all time in the game comes from. A frame begins with tick(); between two ticks every reading but
/// stopwatch() stands still. Game time can be slowed, sped up or stopped with setScale(), unscaled time cannot.
/// On the main thread only.
class Clock {
 public:
  /// Fixed steps of the game last this many game seconds.
  static constexpr double fixedDelta = 1.0 / 50;

  virtual ~Clock() = default;
  void tick();

  /// Seconds since the clock was made, and of the last frame.
  double time() const { return time_; }
  double delta() const { return delta_; }
  double unscaledTime() const { return unscaledTime_; }
  double unscaledDelta() const { return unscaledDelta_; }
  /// Frames begun so far.
  long frame() const { return frame_; }

  double scale() const { return scale_; }
  void setScale(double scale) { scale_ = scale < 0 ? 0 : scale; }

  /// Calendar time. It can jump, also backwards, when the player sets the device's clock.
  virtual Utc utc() const = 0;
  virtual std::chrono::minutes zone() const = 0;
  Local local() const { return Local((utc() + zone()).time_since_epoch()); }
  /// What the calendar said in the first frame, and all that has passed since, also while the game was put away. Nobody
  /// can set it, neither back nor ahead, so two readings tell how much time lies between them.
  Utc steadyUtc() const;

  /// Seconds for measuring how long something took, also within a frame.
  virtual double stopwatch() const = 0;

  /// While it is thorough, a device's clock leaves nothing out: its frames last no longer than this, and what one does
  /// not last for is left to the next. So everything goes at its pace however seldom frames come, if more of them make
  /// up for it. Otherwise people would be seen to leap after a hitch.
  static constexpr double thoroughFrame = 1.0 / 60;
  bool isThorough() const { return isThorough_; }
  void setThorough(bool isThorough) { isThorough_ = isThorough; }

 protected:
  /// Seconds of the frame that begins now.
  virtual double advance() = 0;

 private:
  double time_ = 0, delta_ = 0, unscaledTime_ = 0, unscaledDelta_ = 0, scale_ = 1;
  long frame_ = 0;
  bool isThorough_ = false;
  Utc seen_{};
  Utc::duration watchStart_{0};  // when the stopwatch stood at 0
};

/// The device's own clocks. A frame counts for a third of a second at most, so a hitch never makes people leap.
class DeviceClock final : public Clock {
 public:
  DeviceClock();
  Utc utc() const override;
  std::chrono::minutes zone() const override;
  double stopwatch() const override;

 private:
  double advance() override;
  double last_ = 0;
};

/// A clock that only moves when told to: each frame lasts the same, the calendar follows, and nobody waits for it.
/// Headless runs and tests use it.
class VirtualClock final : public Clock {
 public:
  explicit VirtualClock(Utc start = std::chrono::sys_days(std::chrono::January / 5 / 2026) + std::chrono::hours(10),
                        double step = 1.0 / 60);
  Utc utc() const override { return utc_; }
  std::chrono::minutes zone() const override { return zone_; }
  double stopwatch() const override { return unscaledTime() + std::chrono::duration<double>(slept_).count(); }

  /// Time passes without a frame. Nobody sees it before the next tick().
  void sleep(Utc::duration time) { slept_ += time; }
  /// The player sets the device's clock: no time passes.
  void setUtc(Utc now) { utc_ = now; }
  void setZone(std::chrono::minutes zone) { zone_ = zone; }
  void setStep(double seconds) { step_ = seconds; }

 private:
  double advance() override;
  Utc utc_;
  std::chrono::minutes zone_{0};
  double step_;
  Utc::duration slept_{0}, shown_{0};  // both since the clock was made; what the calendar has shown includes the frames
};

}  // namespace ladle
