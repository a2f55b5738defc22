#pragma once
#include <string>

#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/injected.hpp"

namespace ladle::world::inline accessors {

/// Which looks the player has, for the spots of all worlds.
class DecorationAccessor final {
 public:
  INJECTED(DecorationAccessor, (const IUnlockController& unlocks, const PersistentUniverseStateData& universeState));
  bool IsDecorationUnlocked(const std::string& skinId) const;
  bool IsDecorationSpotUnlocked(const std::string& clusterID) const;

 private:
  const IUnlockController& unlocks_;
  const PersistentUniverseStateData& universeState_;
};

}  // namespace ladle::world::inline accessors
