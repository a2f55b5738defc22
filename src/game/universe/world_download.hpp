#pragma once
#include <string>

#include "engine/forward.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/errors/crash_reporting.hpp"
#include "foundation/forward.hpp"
#include "foundation/region/bucket_region_provider.hpp"
#include "game/data/forward.hpp"
#include "game/universe/load_failure.hpp"
#include "game/world_core/interfaces/world_bundles_manager.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::inline localisation {
class LocaleFontHandlerSystem;
}

namespace ladle::universe {

class WorldLoadProgress;

/// The first step of a world's load: its bundles come to the device, and are loaded. A world that is on the device
/// needs no network. Behind the loading screen, the font of the player's language follows.
class WorldDownload final : public Lifetime {
 public:
  static constexpr int maxDownloadTryCount = 3;

  INJECTED(WorldDownload,
           (zeph::IAssetProvider & assets, IWorldBundlesManager& bundles, zeph::BucketRegionProvider& region,
            const SessionInfo& session, const Device& device, StringTables& texts, LocaleFontHandlerSystem& fonts,
            SignalBus& signals, zeph::IErrorHandler& errors, zeph::ZephCrashReporting& crashKeys,
            zeph::IZephLogger& logger));

  /// Throws WorldUnavailable. The progress must last until then.
  Task<> Bring(std::string world, WorldLoadProgress& progress, CancelToken token);

 private:
  bool NeedsRemoteManifest(const std::string& world) const;
  Task<> FetchRemoteManifest(int tries, CancelToken token);
  Task<> Follow(zeph::SharedTracker<> tracker, WorldLoadProgress& progress, CancelToken token);
  zeph::DownloadCallback OnDownloaded();
  [[noreturn]] void Fail(LoadFailure failure, const std::string& message, const std::string& world = "") const;

  zeph::IAssetProvider& assets_;
  IWorldBundlesManager& bundles_;
  zeph::BucketRegionProvider& region_;
  const SessionInfo& session_;
  const Device& device_;
  StringTables& texts_;
  LocaleFontHandlerSystem& fonts_;
  SignalBus& signals_;
  zeph::IErrorHandler& errors_;
  zeph::ZephCrashReporting& crashKeys_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::universe
