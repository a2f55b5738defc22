#include <memory>
#include <vector>

#include <benchmark/benchmark.h>

#include "kernel/clock.hpp"
#include "kernel/loop.hpp"
#include "kernel/task.hpp"
#include "kernel/waits.hpp"

using namespace ladle;

/// One event told to so many listeners; an item is one delivery.
static void eventDelivery(benchmark::State& state) {
  Event<int> event;
  std::vector<Subscription> listening;
  long sum = 0;
  for (int i = 0; i < state.range(); ++i) listening.push_back(event.add([&sum](int value) { sum += value; }));
  for (auto _ : state) event(1);
  benchmark::DoNotOptimize(sum);
  state.SetItemsProcessed(state.iterations() * state.range());
}
BENCHMARK(eventDelivery)->Arg(1)->Arg(20);

namespace {
struct Walker : Lifetime {
  Task<> walk() {
    while (true) co_await nextFrame();
  }
};
}  // namespace

/// So many tasks that each wait for every frame; an item is one wait that ended.
static void awaitedFrames(benchmark::State& state) {
  Loop loop(std::make_unique<VirtualClock>());
  std::vector<Owned<Walker>> walkers;
  for (int i = 0; i < state.range(); ++i) {
    walkers.push_back(makeOwned<Walker>());
    walkers.back()->walk().forget();
  }
  for (auto _ : state) loop.frame();
  state.SetItemsProcessed(state.iterations() * state.range());
}
BENCHMARK(awaitedFrames)->Arg(60)->Arg(1000);
