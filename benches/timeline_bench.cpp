/*
 * Measures what a timeline costs over a simulated day of 5,184,000 frames. Each pass builds a new
 * clock and timeline, then moves the clock and ticks the timeline frame by frame, while the
 * callbacks count how often they are called.
 */
#include <benchmark/benchmark.h>

#include "foundation/logging/debug_logger.hpp"
#include "foundation/scenes/application_event_listener.hpp"
#include "game/world_core/timelines/timeline_system.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"

using namespace ladle;
using namespace ladle::world;

namespace {
// Drops the handler and returns an empty subscription, so the timeline is never told of a pause.
struct NoPause final : zeph::IApplicationEventListener {
  Subscription RegisterToApplicationPause(std::function<void(bool)>) override { return {}; }
};
}  // namespace

/// 60 frames a second, with what a busy world has: seven products that are cut every few seconds, and an offer that
/// comes and goes every minute.
static void passADayOfTheTimeline(benchmark::State& state) {
  constexpr long frames = 24 * 60 * 60 * 60;
  console::setEcho(console::Echo::Off);
  zeph::DebugLogger logger;
  long calls = 0;
  for (auto _ : state) {
    VirtualClock clock;
    NoPause player;
    TimelineSystem timeline(clock, logger, player);
    // The seven times run from 2 to 5 in steps of 0.5, so the products seldom fall due together.
    for (int product = 0; product < 7; ++product)
      timeline.AddEvent(2 + float(product) / 2, true, [&calls] { ++calls; }, {TimerStopPurpose::OnPause});
    for (long frame = 0; frame < frames; ++frame) {
      // 3600 frames are a minute; the first offer comes at frame 0, which makes 1440 in a day.
      if (frame % 3600 == 0) timeline.AddEvent(30, false, [&calls] { ++calls; }, {TimerStopPurpose::BoostPopupOpen});
      clock.tick();
      timeline.Tick();
    }
  }
  state.counters["calls"] = double(calls) / double(state.iterations());
  // The inverted rate is the time spent divided by the frames, that is, seconds for one frame.
  state.counters["frame"] = benchmark::Counter(double(state.iterations() * frames),
                                               benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(passADayOfTheTimeline)->Unit(benchmark::kMillisecond);
