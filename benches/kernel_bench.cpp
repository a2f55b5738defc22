#include <memory>
#include <utility>
#include <vector>

#include <benchmark/benchmark.h>

#include "kernel/class.hpp"
#include "kernel/clock.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/loop.hpp"
#include "kernel/signals.hpp"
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

namespace {
struct StockChangedEvent {
  int amount = 0;
};
}  // namespace

/// A signal of the universe, fired in a world; an item is one of its two deliveries.
static void signalDelivery(benchmark::State& state) {
  SignalBus universe, world(&universe);
  universe.declare<StockChangedEvent>();
  long sum = 0;
  auto one = world.on<StockChangedEvent>([&](const StockChangedEvent& event) { sum += event.amount; });
  auto two = universe.on<StockChangedEvent>([&] { ++sum; });
  for (auto _ : state) world.fire(StockChangedEvent{1});
  benchmark::DoNotOptimize(sum);
  state.SetItemsProcessed(state.iterations() * 2);
}
BENCHMARK(signalDelivery);

namespace {
struct IMember {
  virtual ~IMember() = default;
};
template <int id>
struct Member final : IMember, IInitializable {
  INJECTED(Member, (SignalBus & bus, Member<id - 1>* before)) : bus(bus), before(before) {}
  void Initialize() override {}
  SignalBus& bus;
  Member<id - 1>* before;
};
template <>
struct Member<0> {};

template <int... id>
void bindMembers(Container& container, std::integer_sequence<int, id...>) {
  auto mayHave = [](const Class& asker) { return asker.name.size() > 3; };
  (container.bind<Member<id + 1>>().andInterfaces().onlyFor(mayHave), ...);
}
}  // namespace

/// Ten worlds of a hundred single objects each, from their bindings to their end.
static void makeThousandSingles(benchmark::State& state) {
  for (auto _ : state) {
    for (int world = 0; world < 10; ++world) {
      Container container;
      bindMembers(container, std::make_integer_sequence<int, 100>());
      container.start();
    }
  }
}
BENCHMARK(makeThousandSingles)->Unit(benchmark::kMillisecond);
