#include <memory>
#include <optional>
#include <stdexcept>

#include <benchmark/benchmark.h>
#include <malloc.h>

#include "app/host/host.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/clock.hpp"
#include "kernel/signals.hpp"
#include "quiet_game.hpp"
#include "seen_frame.hpp"
#include "support/bought_restaurant.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;

namespace {

/// The first restaurant with everything bought, run by its real rules, a few minutes after opening.
class BoughtRestaurant {
 public:
  BoughtRestaurant() {
    Open();
    for (auto& product : BuyEverything(*host_->activeWorld()).persistentProductData)
      product.currentLevelState = 30;  // so that the belts are busy
    host_->leave();
    Open();
    serving_ = host_->activeWorld()->World().signals().on<world::CustomerServedEvent>([this] { ++served_; });
    host_->loop().run(180);
    if (served_ < 20) throw std::runtime_error("the restaurant stays empty");
    seen_.emplace(*host_);
  }

  void Frame() { host_->loop().frame(); }
  void Run(double seconds) { host_->loop().run(seconds); }

  SeenFrame& Seen() { return *seen_; }

 private:
  void Open() {
    host_.emplace(std::make_unique<VirtualClock>(), quietGame(folder_.path()));
    while (!host_->isPlaying()) host_->loop().frame();
  }

  TemporaryFolder folder_;
  std::optional<Host> host_;
  std::optional<SeenFrame> seen_;
  int served_ = 0;
  Subscription serving_;
};

double KilobytesInUse() {
  return double(mallinfo2().uordblks) / 1024;
}

}  // namespace

/// From the program's start to the first frame with the restaurant in it, for a player who has played before.
/// The content is packed, as his is.
static void startToFirstFrame(benchmark::State& state) {
  auto folder = std::filesystem::temp_directory_path() / "copper-ladle-bench-start";
  for (auto _ : state) {
    Host host(std::make_unique<VirtualClock>(),
              {folder, {packedFolder() / "carried"}, 1, {}, {}, packedFolder() / "cloud"});
    while (!host.activeWorld()) host.loop().frame();
    state.PauseTiming();
    host.leave();
    state.ResumeTiming();
  }
}
BENCHMARK(startToFirstFrame)->Unit(benchmark::kMillisecond)->UseRealTime();

/// An hour of frames where nothing is drawn. "played" is how many seconds of the game pass in one.
static void restaurantHeadless(benchmark::State& state) {
  BoughtRestaurant restaurant;
  for (auto _ : state) restaurant.Frame();
  state.counters["played"] = benchmark::Counter(double(state.iterations()) / 60, benchmark::Counter::kIsRate);
}
BENCHMARK(restaurantHeadless)->Unit(benchmark::kMicrosecond)->Iterations(60 * 3600);

/// A day, played hour by hour: "first" is how many kilobytes are in use after its first hour, "grown" the share of that
/// by which they are more after the last.
static void restaurantMemory(benchmark::State& state) {
  BoughtRestaurant restaurant;
  restaurant.Run(3600);
  double first = KilobytesInUse();
  for (auto _ : state) restaurant.Run(3600);
  state.counters["first"] = first;
  state.counters["grown"] = KilobytesInUse() / first - 1;
}
BENCHMARK(restaurantMemory)->Unit(benchmark::kSecond)->Iterations(23);

/// A frame with every pose worked out and every object listed for the graphics device.
static void restaurantSeen(benchmark::State& state) {
  BoughtRestaurant restaurant;
  for (auto _ : state) {
    restaurant.Frame();
    restaurant.Seen().look();
  }
  state.counters["objects"] = double(restaurant.Seen().objects());
}
BENCHMARK(restaurantSeen)->Unit(benchmark::kMicrosecond);
