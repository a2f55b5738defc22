#pragma once
#include <string>

#include "engine/forward.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/forward.hpp"
#include "foundation/region/bucket_region_provider.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/interfaces/world_bundles_manager.hpp"
#include "kernel/forward.hpp"
#include "services/forward.hpp"

namespace ladle::world::inline systems {

/// The steps by which another world's content comes to the device while the player plays on. He sees nothing of them:
/// what fails is reported without a dialog.
class WorldDownloadSteps final : public Lifetime {
 public:
  /// What is to become of a world's bundles.
  enum class Goal { OnDevice, Loaded };

  INJECTED(WorldDownloadSteps,
           (zeph::IAssetProvider & assets, IDataLoaderManager& loaders, universe::IWorldBundlesManager& bundles,
            zeph::IAuthenticationManager& authentication, zeph::BucketRegionProvider& region, const Device& device,
            SignalBus& signals, zeph::IZephLogger& logger, zeph::IErrorHandler& errors));

  /// Not without a network; else it says in the log what it is about to do.
  bool Begin();
  /// Whether he is signed in then.
  Task<bool> SignIn(CancelToken token);
  /// Its manifest and its four units. One that does not come is only warned of.
  Task<> FetchData(std::string world, CancelToken token);
  /// Lets the asset provider know what the cloud has, and not only what the device has. False when that has failed;
  /// true also when the provider, asked three times, keeps to the device's.
  Task<bool> AskForRemoteManifest(CancelToken token);
  bool HasRemoteManifest() const { return !assets_.IsUsingLocalManifest(); }
  /// In three tries; those that have got well further don't count, nor any that has got further where nobody waits for
  /// it. Whether the goal is reached; a cancellation ends the download.
  Task<bool> FetchBundles(std::string world, Goal goal, CancelToken token);

 private:
  /// Fires a PacksBundleDownloadEvent for each bundle, for as long as this lives.
  zeph::DownloadCallback AssetDownloaded();
  bool Fail(const char* message);

  zeph::IAssetProvider& assets_;
  IDataLoaderManager& loaders_;
  universe::IWorldBundlesManager& bundles_;
  zeph::IAuthenticationManager& authentication_;
  zeph::BucketRegionProvider& region_;
  const Device& device_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;
  zeph::IErrorHandler& errors_;
};

}  // namespace ladle::world::inline systems
