/*
 * Sorts the worlds listed in the game's universe data into ordinary ones and those of events,
 * keeping their order.
 */
#include "support/worlds.hpp"

#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "game/data/universe_data.hpp"
#include "game/world_core/world_order.hpp"

namespace ladle {

OwnWorlds::OwnWorlds() {
  Content content(assetFolders());
  const auto universe = content.get<UniverseData>("data/Universe/un.json");
  for (const WorldInfo& world : universe->allWorldIdentifiers) {
    (world::IsEventWorld(*universe, world.identifier) ? ofEvents : ordinary).push_back(world.identifier);
    // Compares addresses, not names, so world has to stay a reference into the list.
    if (&world != &universe->allWorldIdentifiers.front()) later.push_back(world.identifier);
  }
}

}  // namespace ladle
