#include <algorithm>
#include <climits>
#include <ctime>
#include <memory>
#include <string>
#include <vector>

#include <benchmark/benchmark.h>

#include "app/host/host.hpp"
#include "app/player/player.hpp"
#include "bought_game.hpp"
#include "engine/paint/painter.hpp"
#include "kernel/signals.hpp"
#include "seen_frame.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;

namespace {

/// Measures the main thread's work for every frame for as long as it lives, painting and looking included.
class FrameTimes {
 public:
  explicit FrameTimes(Host& host) : host_(host), painter_(host.atlas(), host.icons()), seen_(host) {
    seen_.look();  // the meshes are made behind the loading screen
    hooks_ += host.loop().on(Phase::Input, [this] { begin(); }, INT_MIN);
    hooks_ += host.loop().on(Phase::Draw, [this] { end(); }, INT_MAX);
    hooks_ += host.container().signals().observe([this](const AnySignal& signal) { fired_.push_back(signal.name()); });
  }

  /// In milliseconds: of so large a share of the frames, this is the longest.
  double longestOf(double share) {
    auto at = times_.begin() + long(share * double(times_.size() - 1));
    std::ranges::nth_element(times_, at);
    return *at;
  }
  /// The signals fired in the longest frame of all.
  const std::string& cause() const { return cause_; }

 private:
  static double now() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
  }
  void begin() {
    fired_.clear();
    began_ = now();
  }
  void end() {
    host_.interface().paint(painter_);
    seen_.look();
    times_.push_back(now() - began_);
    if (times_.back() <= worst_) return;
    worst_ = times_.back();
    cause_ = "frame " + std::to_string(times_.size());
    for (std::string_view signal : fired_) cause_.append(", ").append(signal.substr(signal.rfind('.') + 1));
  }

  Host& host_;
  Painter painter_;
  SeenFrame seen_;
  std::vector<double> times_;
  std::vector<std::string_view> fired_;
  double began_ = 0, worst_ = 0;
  std::string cause_;
  Subscriptions hooks_;
};

}  // namespace

/// The first restaurant with everything bought, played by touch, with saves, screens, popups, videos and boosts. The
/// counters are the processor's milliseconds for a frame; the label tells what happened in the worst. Other work on the
/// machine lengthens single frames, so compare the lowest of several repetitions.
static void playTenMinutes(benchmark::State& state) {
  TemporaryFolder folder;
  const std::unique_ptr<Host> host = boughtGame(folder.path());
  for (auto _ : state) {
    FrameTimes frames(*host);
    player::Player(*host, {{"boosts", "always"}, {"shop", "videos"}}, 1).play(600);
    state.counters["median"] = frames.longestOf(0.5);
    state.counters["99 %"] = frames.longestOf(0.99);
    state.counters["worst"] = frames.longestOf(1);
    state.SetLabel(frames.cause());
  }
}
BENCHMARK(playTenMinutes)->Iterations(1)->Unit(benchmark::kSecond);
