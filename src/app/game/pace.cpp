#include "app/game/pace.hpp"

#include <algorithm>
#include <chrono>
#include <thread>

#include "app/host/host.hpp"
#include "engine/gpu/window.hpp"
#include "kernel/clock.hpp"

namespace ladle {

constexpr double hiddenBeat = 0.05, lightFrame = 0.004;

Rhythm::Rhythm(int display, int wanted) {
  wanted = std::max(wanted, 1);
  if (display <= 0) display = wanted;
  beats = std::max((display + 2) / wanted, 1);  // 59 and 119 are as good as 60 and 120
  seconds = double(beats) / display;
}

double Rhythm::rest(double taken) const {
  const double left = seconds - taken;
  if (left <= seconds / 4) return 0;
  // Some displays wait for one beat only. What each sleep lasts too long must not add up until a picture is late.
  return beats > 1 ? std::min(left, seconds - seconds / beats) : left;
}

void Pace::begin() {
  began_ = host_.loop().clock().stopwatch();
  if (began_ < nextLook_) return;
  nextLook_ = began_ + 1;  // it may be another display, or have another rate
  rhythm_ = Rhythm(window_.displayRate(), host_.container().get<Device>().frameRate());
  window_.setBeats(rhythm_.beats);
}

double Pace::taken() const {
  return host_.loop().clock().stopwatch() - began_;
}

bool Pace::hasTimeToSpare() const {
  return taken() < lightFrame;
}

void Pace::end() const {
  const double rest = window_.isMinimised() ? hiddenBeat - taken() : rhythm_.rest(taken());
  if (rest > 0) std::this_thread::sleep_for(std::chrono::duration<double>(rest));
}

}  // namespace ladle
