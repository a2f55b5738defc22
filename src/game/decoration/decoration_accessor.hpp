#pragma once
#include <string>

#include "kernel/injected.hpp"

namespace ladle::inline data {
struct PersistentUniverseStateData;
}

namespace ladle::world {

inline namespace controllers {
class IUnlockController;
}

inline namespace accessors {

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

}  // namespace accessors

}  // namespace ladle::world
