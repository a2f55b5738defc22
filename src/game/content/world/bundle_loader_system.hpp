#pragma once
#include <string>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline systems {

class WorldDownloadSteps;

/// Makes sure that content is on the device before anything uses it, and shows the player nothing of that. Both answer
/// whether it is loaded; false too when they are cancelled.
class BundleLoaderSystem final : public Lifetime {
 public:
  INJECTED(BundleLoaderSystem, (WorldDownloadSteps & steps, zeph::IAssetProvider& assets, const UniverseData& universe,
                                const PersistentUniverseStateData& universeState, zeph::IZephLogger& logger));

  /// A world's data and bundles; never without a network. Throws for a world that the universe does not list, and for
  /// one that the player has unlocked, unless it is an event's.
  Task<bool> EnsureWorld(std::string worldId, CancelToken token);
  /// A group of bundles.
  Task<bool> EnsureBundle(std::string bundleId, CancelToken token);

 private:
  void MustBeNew(const std::string& worldId) const;

  WorldDownloadSteps& steps_;
  zeph::IAssetProvider& assets_;
  const UniverseData& universe_;
  const PersistentUniverseStateData& universeState_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::world::inline systems
