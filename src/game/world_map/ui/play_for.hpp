#pragma once
#include <algorithm>
#include <functional>

#include "kernel/clock.hpp"
#include "kernel/task.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

/// One step of a sequence that can be called off: `step` gets 0 at once, and 1 after so many seconds.
inline Task<> PlayFor(Lifetime&, double seconds, std::function<void(float)> step, CancelToken token) {
  step(0);
  for (double passed = 0; passed < seconds;) {
    co_await nextFrame(token);
    passed += Loop::current().clock().unscaledDelta();
    step(float(std::min(passed / seconds, 1.0)));
  }
}

}  // namespace ladle::world::inline ui
