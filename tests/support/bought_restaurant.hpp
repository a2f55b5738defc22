#pragma once
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/universe/world_manager.hpp"
#include "support/running_game.hpp"

namespace ladle {

/// Writes into the save of an open world that all in it has been bought, at the highest level. It shows at the next
/// start. The menu has four ways of cooking on it, and each product the stock and pace of its first level.
inline PersistentStateData& BuyEverything(universe::WorldManager& world) {
  const EconomicData& economy = *world.Data().EconomicData;
  PersistentStateData& save = *world.Data().StateData;
  save.level = save.lastClaimableLevel = int(economy.levelThresholds.size());
  for (auto& line : save.persistentProductLineData) line.isUnlocked = true;
  for (auto& product : save.persistentProductData) {
    product.isUnlocked = true;
    product.ownedAmount = 10;
  }
  for (auto& recipe : save.persistentRecipeData) recipe.isUnlocked = true;
  save.recipesAtDeck = {"burger", "salad", "fries", "pizza"};
  save.persistentTablesData.isUnlocked.assign(economy.tables.tableCount, true);
  save.persistentCooksData.ownedAmount = economy.cooks.maximumCookCount;
  save.persistentWaitersData.ownedAmount = economy.waiters.maximumWaiterCount;
  return save;
}

/// Of the view at the emptiest of four moments, since guests come and go. docs/architecture.md says how many are meant.
inline double FewestTriangles(RunningGame& game) {
  const TemporaryFolder folder;
  double fewest = 1e9;
  for (int moment = 0; moment < 4; ++moment) {
    game.Do("run 10");
    const JsonNode drawn = game.Do("picture " + (folder.path() / "room.png").string());
    fewest = std::min(fewest, drawn["triangles"].number());
  }
  return fewest;
}

}  // namespace ladle
