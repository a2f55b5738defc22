/*
 * Defines console operations that switch, load, unload and activate worlds, and one that tests the
 * bucket region. They take their services from the container of the world they are called in. The
 * asynchronous ones are started and not awaited, so the console need not wait for their end.
 */
#include "foundation/region/bucket_region_provider.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/universe/universe_manager.hpp"
#include "game/world_core/console/game_console.hpp"
#include "game/world_core/interfaces/controllers/world_unlock_controller.hpp"
#include "game/world_core/world_order.hpp"
#include "kernel/console.hpp"
#include "kernel/contains.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::universe {
namespace {

using Words = world::GameConsole::Words;

// A world that has content, is no event world and is still locked gets unlocked before the switch.
// An event world, or one unlocked already, skips that step.
void switchWorld(Container& world, Words& words) {
  const std::string name = words.Text("ID");
  auto& universe = world.get<UniverseManager>();
  const DataForWorld& data = world.get<IWorldManager>().Data();
  if (!universe.HasContent(name))
    words.Tell("This version has no world " + name + ".");
  else if (!world::IsEventWorld(*data.UniverseData, name) && !contains(data.UniverseStateData->unlockedWorlds, name))
    world.get<world::IWorldUnlockController>().UnlockSpesificWorldForDebug(name);
  universe.SwitchWorld(name).forget();
}

/// Asks the service, unless the region is final, and writes the bucket's address to the console.
Task<> testBucketRegion(zeph::BucketRegionProvider& regions) {
  // The provider is held by reference while the task waits, so it must outlive the request.
  console::info(co_await regions.GetAsync());
}

// The second field names the argument that the function reads through words.Text; it is empty for
// test-region, which reads none.
const world::GameConsole::Operations operations{
    {"switch-world", "ID", switchWorld},
    {"load-world", "ID",
     [](Container& world, Words& words) { world.get<IUniverseManager>().LoadWorld(words.Text("ID")).forget(); }},
    {"unload-world", "ID",
     [](Container& world, Words& words) { world.get<IUniverseManager>().UnloadWorld(words.Text("ID")).forget(); }},
    {"test-region", "",
     [](Container& world, Words&) { testBucketRegion(world.get<zeph::BucketRegionProvider>()).forget(); }},
    {"set-active-world", "ID",
     [](Container& world, Words& words) { world.get<IUniverseManager>().SetActiveWorld(words.Text("ID")); }},
};

}  // namespace
}  // namespace ladle::universe
