#include "game/startup/asset_stage.hpp"

#include "engine/device/device.hpp"
#include "engine/prefab/prefab.hpp"
#include "engine/scene/stage.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/assets/download_room.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/recovery/crash_ui.hpp"
#include "foundation/region/bucket_region_provider.hpp"
#include "foundation/versioning/zeph_versioning.hpp"
#include "game/data/session_info.hpp"
#include "game/startup/loading/full_disk.hpp"
#include "game/startup/start_failures.hpp"

namespace ladle::inline startup {

using zeph::AssetProviderException;

StartFailure AssetStage::BundlesFailed(int code, std::string complaint, std::string advice) const {
  if (zeph::LacksRoomFor(UniverseBundleGroup, assets_, device_)) {
    code = FullDisk::errorCode;
    advice = FullDisk::advice;
  }
  return StartFailure::Of<AssetProviderException>(code, std::move(complaint), std::move(advice));
}

AssetStage::AssetStage(zeph::IAssetProvider& assets, const SessionInfo& sessionInfo, const Device& device, Stage& stage,
                       zeph::IZephLogger& logger, zeph::IErrorHandler& errorHandler)
    : assets_(assets),
      sessionInfo_(sessionInfo),
      device_(device),
      stage_(stage),
      logger_(logger),
      errorHandler_(errorHandler) {}

Task<> AssetStage::InitializeAssetProvider(CancelToken token, std::string bundleKey, std::string bucket,
                                           std::shared_ptr<LoadProgress> progress) {
  assets_.SetRemoteConnection(!sessionInfo_.OfflineMode);
  logger_.I("Initializing Asset Provider");
  std::string build = zeph::ZephVersioning::GetCurrentRawBuildVersion(device_);
  if (sessionInfo_.UseCustomVersionForAssetBundle) build = sessionInfo_.CustomBuildVersionForAssetBundle;
  if (sessionInfo_.UseCustomBundleVersionForAssetBundle) bundleKey = sessionInfo_.CustomBundleVersionForAssetBundle;
  const std::string complaint =
      "Bundle Initialization Failed. Probable Cause: Missing Remote Bundle with version: " + build +
      " bundle: " + bundleKey;
  assets_.ChangeTrackingState(false);

  logger_.I("Initializing asset bundle");
  zeph::SharedTracker<> tracker;
  try {
    std::string version = bundleKey.empty() ? build : build + '/' + bundleKey;
    tracker = assets_.Initialize(version, {}, true, zeph::BucketRegionProvider::BundleFolder(bucket));
  } catch (const std::exception&) {
    StartFailure{126, complaint, "Please try again later.", std::current_exception()}.ReportTo(errorHandler_);
  }
  int claimed = 0;
  while (tracker && !tracker->IsComplete()) {
    if (int current = int(tracker->Progress() * 100); current > claimed)
      progress->Log(current - std::exchange(claimed, current));
    co_await nextFrame(token);
  }
  progress->Log(100 - claimed);
  if (!tracker || !tracker->Success())
    throw BundlesFailed(123, complaint, "Update failed. Please try again with a stable internet connection.");

  logger_.I("SessionInitializer: Bundle Manager Using Manifest Type: {0}", {assets_.ManifestType()});
  assets_.ChangeTrackingState(true);
}

Task<> AssetStage::LoadCrashUI(CancelToken token) {
  if (stage_.get<zeph::CrashUIManager>()) co_return;  // it outlives sessions
  logger_.I("Loading CrashUI");
  auto tracker = assets_.LoadAsync<Prefab>("CrashUI");
  if (zeph::Asset<Prefab> dialog = co_await tracker->GetAwaiter(token)) dialog->make(stage_.lasting());
  assets_.ReleaseAsset("CrashUI");
}

Task<> AssetStage::LoadUniverseBundles(CancelToken token) {
  logger_.I("Loading Scene");
  zeph::SharedTracker<> tracker = assets_.EnsureBundleGroupIsLoaded(UniverseBundleGroup, {});
  co_await tracker->GetAwaiter(token);
  if (!tracker->Success()) throw BundlesFailed(135, "Universe Scene Failed to Load", StartFailure::tryLater);
}

}  // namespace ladle::inline startup
