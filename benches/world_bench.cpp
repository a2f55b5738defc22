/*
 * Times switching between two worlds, ten thousand table purchases and ten thousand product
 * upgrades. Each bench has its own Game, whose constructor steps frames until a world is active,
 * so starting up is not counted. The two bulk benches write straight into the saved state before
 * each call, so that it can be repeated.
 */
#include <memory>

#include <benchmark/benchmark.h>

#include "app/host/host.hpp"
#include "engine/assets/asset_folders.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/universe/universe_manager.hpp"
#include "game/world_core/interfaces/controllers/currency_controller.hpp"
#include "game/world_core/interfaces/controllers/purchase_controller.hpp"
#include "game/world_core/interfaces/controllers/upgrade_controller.hpp"
#include "kernel/clock.hpp"
#include "quiet_game.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;

namespace {

struct Game {
  Game() : host(std::make_unique<VirtualClock>(), quietGame(folder.path(), assetFolders(), Loop::Background::InStep)) {
    while (!host.activeWorld()) host.loop().frame();
  }
  // Declared before the host, which takes its path while being built and must be gone before the
  // folder is.
  TemporaryFolder folder;
  Host host;
  universe::WorldManager& world() { return *host.activeWorld(); }
};

}  // namespace

/// From the tap to the new world's first frame, with the old one gone: also the frames in which the clouds close.
static void switchWorld(benchmark::State& state) {
  Game game;
  auto& universe = game.world().World().get<universe::UniverseManager>();
  for (auto _ : state) {
    // The target is always the world that is not active, so each pass is a real switch and the
    // result is a mean of both directions. The active world is asked for anew, as the last pass
    // has replaced it.
    Task<> switching = universe.SwitchWorld(game.world().WorldIdentifier() == "USWorld" ? "ItalyWorld" : "USWorld");
    while (!switching.isDone()) game.host.loop().frame();
    // The new world's first second is played untimed before the next switch.
    state.PauseTiming();
    game.host.loop().run(1);
    state.ResumeTiming();
  }
}
BENCHMARK(switchWorld)->Unit(benchmark::kMillisecond);

// Both with their signals, and a save asked for each.

static void buyTenThousandTables(benchmark::State& state) {
  Game game;
  auto& world = game.world().World();
  auto& purchases = world.get<world::IPurchaseController>();
  auto& isUnlocked = game.world().Data().StateData->persistentTablesData.isUnlocked;
  world.get<world::ICurrencyController>().ChangeCurrency({"SC", {1, 30}});
  for (auto _ : state) {
    for (int i = 0; i < 10'000; ++i) {
      // Locked again by hand, or only the first call would find table 1 still to be bought.
      isUnlocked.at(1) = false;
      purchases.PurchaseTable(1, -1);
    }
    // One frame for all ten thousand calls: what they left for the loop to do is timed with them.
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
      // The level goes 1, 2, 3, 4, 5 and back to 1 at i = 5, so the upgrades never climb beyond
      // the reach of these five starting levels.
      level = 1 + i % 5;
      upgrades.UpgradeProduct("bun", {"SC", 0});
    }
    game.host.loop().frame();
  }
}
BENCHMARK(upgradeTenThousandTimes)->Unit(benchmark::kMillisecond);
