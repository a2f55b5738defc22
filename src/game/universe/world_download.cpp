#include "game/universe/world_download.hpp"

#include "engine/device/device.hpp"
#include "engine/device/string_tables.hpp"
#include "foundation/assets/download_room.hpp"
#include "foundation/errors/errors.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/region/remote_manifest.hpp"
#include "game/data/session_info.hpp"
#include "game/localisation/locale_font_handler_system.hpp"
#include "game/universe/network_gap.hpp"
#include "game/universe/world_load_progress.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::universe {

static constexpr const char* firstWorld = "USWorld";  // every manifest knows it

WorldDownload::WorldDownload(zeph::IAssetProvider& assets, IWorldBundlesManager& bundles,
                             zeph::BucketRegionProvider& region, const SessionInfo& session, const Device& device,
                             StringTables& texts, LocaleFontHandlerSystem& fonts, SignalBus& signals,
                             zeph::IErrorHandler& errors, zeph::ZephCrashReporting& crashKeys,
                             zeph::IZephLogger& logger)
    : assets_(assets),
      bundles_(bundles),
      region_(region),
      session_(session),
      device_(device),
      texts_(texts),
      fonts_(fonts),
      signals_(signals),
      errors_(errors),
      crashKeys_(crashKeys),
      logger_(logger) {}

Task<> WorldDownload::Bring(std::string world, WorldLoadProgress& progress, CancelToken token) {
  if (NeedsRemoteManifest(world)) {
    logger_.I("World Manager ({0}):  Using Local Manifest", {world});
    co_await FetchRemoteManifest(progress.IsSplash() ? 1 : maxDownloadTryCount, token);
  }
  progress.Announce(assets_.GetDownloadInformationOfBundleGroup(world));

  crashKeys_.SetOpeningState("WorldManager: Ensuring Bundles Of The World");
  logger_.I("World Manager ({0}):  Ensuring Bundle Groups Of World", {world});
  assets_.PutBundleGroupFirst(world);
  for (int tryCount = 1;; ++tryCount) {
    const auto before = assets_.GetDownloadInformationOfBundleGroup(world);
    auto tracker = bundles_.EnsureBundlesOfWorld(world, OnDownloaded());
    co_await Follow(tracker, progress, token);
    if (tracker->Success()) break;
    // A line that is only bad at times will bring the rest.
    if (assets_.GetDownloadInformationOfBundleGroup(world).IsWellAheadOf(before)) tryCount = 1;
    if (tracker->ErrorCode() == BundleErrorCode::GroupNotExistInManifest)
      Fail(LoadFailure::NotInManifest, "Bundle Group Not In Active Manifest. World ID: " + world);
    const std::string complaint = "Ensuring World Bundle Group failed WorldID: " + world;
    bool mayHelp =
        !progress.IsSplash() && !bundles_.WorldIsOnlyDownloaded(world) && !zeph::LacksRoomFor(world, assets_, device_);
    if (tryCount == maxDownloadTryCount || !mayHelp) Fail(LoadFailure::Download, complaint, world);
    progress.Announce(
        assets_.GetDownloadInformationOfBundleGroup(world),
        texts_.text({"Universal UI Table", "WT_retry", {{"0", toText(tryCount)}, {"1", toText(maxDownloadTryCount)}}}));
    if (!co_await NetworkReturns(*this, device_, token)) Fail(LoadFailure::Download, complaint, world);
  }
  progress.Show(1, WorldTransitionState::Scene);
  logger_.I("World Manager ({0}):  Ensuring Bundles Finished", {world});
  logger_.I("World Manager ({0}):  Loading Font Handler System", {world});
  if (progress.IsSplash()) co_await fonts_.Load().endedBy(token);
}

bool WorldDownload::NeedsRemoteManifest(const std::string& world) const {
  return world != firstWorld && assets_.IsUsingLocalManifest() && !assets_.BundleGroupIsLoadedOrDownloaded(world);
}

/// Another try is of use only where the network was gone.
Task<> WorldDownload::FetchRemoteManifest(int tries, CancelToken token) {
  assets_.SetRemoteConnection(!session_.OfflineMode);
  for (;;) {
    bool isInitialized = false;
    std::exception_ptr cause;
    try {
      isInitialized = co_await zeph::FetchRemoteManifest(*this, assets_, region_, logger_, OnDownloaded(), token);
    } catch (const std::exception&) {
      cause = std::current_exception();
    }
    if (isInitialized && !assets_.IsUsingLocalManifest()) co_return;
    if (--tries > 0 && !device_.isOnline() && co_await NetworkReturns(*this, device_, token)) continue;
    if (cause) throw WorldUnavailable(LoadFailure::RemoteManifest, zeph::NoRemoteManifestText, "", cause);
    if (!isInitialized) Fail(LoadFailure::AssetProvider, zeph::AssetProviderFailedText);
    Fail(LoadFailure::RemoteManifest, zeph::NoRemoteManifestText);
  }
}

Task<> WorldDownload::Follow(zeph::SharedTracker<> tracker, WorldLoadProgress& progress, CancelToken token) {
  constexpr int units = 20;
  float shown = 0;
  while (!tracker->IsComplete()) {
    if (float now = tracker->Progress(); now > shown) {
      progress.Log(int(now * units) - int(shown * units));
      progress.Show(shown = now);
    }
    co_await nextFrame(token);
  }
  progress.Log(units - int(shown * units));
}

zeph::DownloadCallback WorldDownload::OnDownloaded() {
  return [self = Ref(this)](int result, float time, const std::string& asset, const std::string& world) {
    if (!self) return;
    self->signals_.fire(PacksBundleDownloadEvent{result, time, asset, world});
    std::string text = "DownloadCallback|| Name:" + asset + ", World: " + world + ", Result: " + toText(result) +
                       ", Time: " + toText(time);
    self->errors_.LogMilestone(text);
    self->crashKeys_.SetOpeningState("BundleManager." + text);
  };
}

void WorldDownload::Fail(LoadFailure failure, const std::string& message, const std::string& world) const {
  if (zeph::LacksRoomFor(world, assets_, device_)) failure = LoadFailure::DiskFull;
  throw WorldUnavailable(failure, message, world,
                         std::make_exception_ptr(zeph::AssetProviderException(message, int(failure))));
}

}  // namespace ladle::universe
