#pragma once
#include <map>
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/events/world/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::universe {
struct DataForWorld;
}
namespace ladle::world::inline accessors {
class WorldInfoLoaderAccessor;
}

namespace ladle::world::inline systems {

class BundleLoaderSystem;

/// Fetches an event world's bundles, its data and its page as soon as its cycle has begun, so that they are there when
/// it opens. The player has not asked for them, so they come over Wi-Fi only, until a screen asks. What has failed is
/// tried again at the next state, and whenever a screen asks.
class EventWorldBundleEnsurerSystem final : public Lifetime, public IDisposable {
 public:
  struct EnsuredBundlesData {
    bool EnsuredWorldBundles = false;  // for good
    bool EnsuringWorldBundles = false;
    bool EnsuringUnasked = false;                       // or waiting until that costs the player nothing
    const universe::DataForWorld* worldData = nullptr;  // there once they are ensured
  };

  INJECTED(EventWorldBundleEnsurerSystem,
           (const EventWorldContextAccessor& worlds, BundleLoaderSystem& bundles, WorldInfoLoaderAccessor& worldInfo,
            Lazy<UILoader> screens, zeph::IAssetProvider& assets, const universe::IWorldManager& world,
            const Device& device, zeph::IZephLogger& logger));
  void Dispose() override { living_.cancel(); }

  /// Nothing is fetched from inside an event world.
  void OnEventWorldStateChanged(const std::string& worldId, EventWorldState state);
  /// Whether all is there in the end. It waits for a fetch that runs; the token only ends the waiting.
  Task<bool> TryEnsureEventWorld(std::string worldId, CancelToken token);
  const EnsuredBundlesData& GetData(const std::string& worldId) { return ensured_[worldId]; }

 private:
  Task<> EnsureUnasked(std::string worldId);
  bool IsOnDevice(const std::string& worldId) const;
  Task<bool> EnsureEventWorld(std::string worldId, CancelToken token);
  Task<const universe::DataForWorld*> Fetch(std::string worldId, CancelToken token);
  Task<bool> LoadBundles(std::string worldId, CancelToken token);

  const EventWorldContextAccessor& worlds_;
  BundleLoaderSystem& bundles_;
  WorldInfoLoaderAccessor& worldInfo_;
  Lazy<UILoader> screens_;
  zeph::IAssetProvider& assets_;
  const universe::IWorldManager& world_;
  const Device& device_;
  zeph::IZephLogger& logger_;

  std::map<std::string, EnsuredBundlesData> ensured_;
  CancelSource living_;
};

}  // namespace ladle::world::inline systems
