#pragma once
#include <string>

#include "foundation/numbers/big_num.hpp"
#include "game/data/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// Guesses from staff and tables what the restaurant has done while the player was elsewhere. Saved missions add it
/// once, when the world is loaded.
class MissionOfflineAccessor final {
 public:
  INJECTED(MissionOfflineAccessor,
           (const EconomicData& economicData, const PersistentUniverseStateData& universeState,
            const universe::IWorldManager& world, const Clock& clock, const WorkersContextAccessor& workers,
            const TablesContextAccessor& tables, const MenuDeckAccessor& menu, RecipeContextAccessor& recipes));

  /// The minutes that count: none in the player's newest world, and a share of his absence in those that he has left.
  float GetOfflineMinutes() const;
  /// In all those minutes.
  int GetServeCustomerPerMin() const;
  /// In all those minutes; none of a dish that is not on the menu.
  int GetCookPerMinute(const std::string& recipeIdentifier) const;
  /// What one minute brings, however long he was away.
  zeph::BigNum GetServeValuePerMin() const;

  static float CookPerMin(int waiterCount, int cookCount, int tableCount);
  static float ServePerMin(int waiterCount, int cookCount, int tableCount);

 private:
  float ServingRate() const;

  const EconomicData& economicData_;
  const universe::IWorldManager& world_;
  const Clock& clock_;
  const WorkersContextAccessor& workers_;
  const TablesContextAccessor& tables_;
  const MenuDeckAccessor& menu_;
  RecipeContextAccessor& recipes_;
  bool isNewestWorld_;  // when it was loaded
};

}  // namespace ladle::world::inline accessors
