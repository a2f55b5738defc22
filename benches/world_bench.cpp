#include <memory>

#include <benchmark/benchmark.h>

#include "app/host/host.hpp"
#include "engine/assets/asset_folders.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/universe/universe_manager.hpp"
#include "game/world_core/interfaces/currency_controller.hpp"
#include "game/world_core/interfaces/purchase_controller.hpp"
#include "game/world_core/interfaces/upgrade_controller.hpp"
#include "kernel/clock.hpp"

using namespace ladle;

namespace {

struct Game {
  Game() {
    while (!host.activeWorld()) host.loop().frame();
  }
  std::filesystem::path folder = std::filesystem::temp_directory_path() / "copper-ladle-bench";
  Host host{std::make_unique<VirtualClock>(), {folder, assetFolders(), 1, {}, {}, {}, Loop::Background::InStep}};
  universe::WorldManager& world() { return *host.activeWorld(); }
};

struct Traveller final : Lifetime {
  Task<> open(universe::UniverseManager& universe) { world = co_await universe.LoadWorld("USWorld"); }
  Task<> close(universe::UniverseManager& universe) {
    co_await universe.UnloadWorld(*world);
    world = nullptr;
  }
  universe::WorldManager* world = nullptr;
};

}  // namespace

/// A second world beside the first, from its data and save to its first frame.
static void openWorld(benchmark::State& state) {
  Game game;
  auto& universe = game.world().World().get<universe::UniverseManager>();
  auto traveller = makeOwned<Traveller>();
  for (auto _ : state) {
    traveller->open(universe).forget();
    while (!traveller->world) game.host.loop().frame();
    game.host.loop().frame();
    state.PauseTiming();
    traveller->close(universe).forget();
    while (traveller->world) game.host.loop().frame();
    state.ResumeTiming();
  }
}
BENCHMARK(openWorld)->Unit(benchmark::kMillisecond);

// Both with their signals, and a save asked for each.

static void buyTenThousandTables(benchmark::State& state) {
  Game game;
  auto& world = game.world().World();
  auto& purchases = world.get<world::IPurchaseController>();
  auto& isUnlocked = game.world().Data().StateData->persistentTablesData.isUnlocked;
  world.get<world::ICurrencyController>().ChangeCurrency({"SC", {1, 30}});
  for (auto _ : state) {
    for (int i = 0; i < 10'000; ++i) {
      isUnlocked.at(1) = false;
      purchases.PurchaseTable(1, -1);
    }
    game.host.loop().frame();
  }
}
BENCHMARK(buyTenThousandTables)->Unit(benchmark::kMillisecond);

static void upgradeTenThousandTimes(benchmark::State& state) {
  Game game;
  auto& world = game.world().World();
  auto& upgrades = world.get<world::IUpgradeController>();
  int& level = game.world().Data().StateData->persistentProductData.Find("bun")->currentLevelState;
  world.get<world::ICurrencyController>().ChangeCurrency({"SC", {1, 30}});
  for (auto _ : state) {
    for (int i = 0; i < 10'000; ++i) {
      level = 1 + i % 5;
      upgrades.UpgradeProduct("bun", {"SC", 0});
    }
    game.host.loop().frame();
  }
}
BENCHMARK(upgradeTenThousandTimes)->Unit(benchmark::kMillisecond);
