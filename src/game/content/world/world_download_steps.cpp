/*
 * Holds the single steps of a download, which the callers put together: Begin, SignIn, FetchData,
 * AskForRemoteManifest, then FetchBundles. The steps keep no progress of their own between calls;
 * what is there is read from the loaders, the bundles manager and the asset provider, so a step
 * repeated after an interruption goes on from what has arrived. Callers must check
 * HasRemoteManifest before FetchBundles, because asking for the manifest can succeed without
 * changing it.
 */
#include "game/content/world/world_download_steps.hpp"

#include "engine/device/device.hpp"
#include "foundation/errors/errors.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/region/remote_manifest.hpp"
#include "game/data/data_loaders.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"
#include "services/online/authentication.hpp"

namespace ladle::world {

constexpr int tries = 3;

WorldDownloadSteps::WorldDownloadSteps(zeph::IAssetProvider& assets, IDataLoaderManager& loaders,
                                       universe::IWorldBundlesManager& bundles,
                                       zeph::IAuthenticationManager& authentication, zeph::BucketRegionProvider& region,
                                       const Device& device, SignalBus& signals, zeph::IZephLogger& logger,
                                       zeph::IErrorHandler& errors)
    : assets_(assets),
      loaders_(loaders),
      bundles_(bundles),
      authentication_(authentication),
      region_(region),
      device_(device),
      signals_(signals),
      logger_(logger),
      errors_(errors) {}

bool WorldDownloadSteps::Begin() {
  if (!device_.isOnline()) return false;
  logger_.I("NextWorldLoaderSystem: Downloading Next World");
  logger_.I("NextWorldLoaderSystem: Looking For Next World");
  return true;
}

Task<bool> WorldDownloadSteps::SignIn(CancelToken token) {
  if (!authentication_.IsLoggedIn()) co_await authentication_.SignInAnonymously(token, zeph::PushLocal::Yes);
  // Read again rather than taken from the attempt, so a sign-in that failed or was cancelled gives
  // false.
  co_return authentication_.IsLoggedIn();
}

Task<> WorldDownloadSteps::FetchData(std::string world, CancelToken token) {
  if (!device_.hasRoomFor(0)) co_return;  // the device would keep it where saves need the room
  IWorldDataLoader& loader = loaders_.GetWorldDataLoader(world);
  // Lasts to the end of this function, over all the waits for the units below.
  const DataHold hold = loader.Hold();
  if (!loader.ManifestLoaded()) {
    logger_.I("NextWorldLoaderSystem: Fetching Manifest for " + world);
    co_await loader.FetchManifest(token, ManifestFailure::Quietly);
  }
  // Asked anew before each unit, since the manifest may have failed quietly above and a
  // cancellation can come during any wait.
  auto canGoOn = [&] { return !token.isCancelled() && loader.ManifestLoaded(); };
  bool isWhole = true;
  // One failed unit does not stop the others: if the mission data fails, the visual and initial
  // data are still asked for, and a single warning follows.
  isWhole &= canGoOn() && (co_await loader.GetEconomicData(token)).Success;
  isWhole &= canGoOn() && (co_await loader.GetMissionData(token)).Success;
  isWhole &= canGoOn() && (co_await loader.GetVisualData(token)).Success;
  isWhole &= canGoOn() && (co_await loader.GetInitialData(token)).Success;
  if (!isWhole && !token.isCancelled()) logger_.W("World data get operation failed for " + world);
}

Task<bool> WorldDownloadSteps::AskForRemoteManifest(CancelToken token) {
  // A manifest that is already remote needs no request. Otherwise another round follows only when
  // a fetch has succeeded and the provider still uses the local one; a failed fetch ends the loop
  // at once.
  for (int tried = 0; tried < tries && !HasRemoteManifest(); ++tried) {
    logger_.I("NextWorldLoaderSystem: Using Local Manifest");
    assets_.SetRemoteConnection(true);
    auto fetched =
        co_await zeph::FetchRemoteManifest(*this, assets_, region_, logger_, AssetDownloaded(), token).quietly();
    // Empty means that the wait was cancelled, which is no error and is not reported; a false
    // value inside is a real failure.
    if (!fetched) co_return false;
    if (!*fetched) co_return Fail(zeph::AssetProviderFailedText);
  }
  co_return true;
}

Task<bool> WorldDownloadSteps::FetchBundles(std::string world, Goal goal, CancelToken token) {
  // For OnDevice, bundles that are loaded count as well, since they have gone further than was
  // asked.
  auto isReached = [&] {
    return bundles_.WorldIsFullyLoaded(world) || (goal == Goal::OnDevice && bundles_.WorldIsOnlyDownloaded(world));
  };
  auto arrived = [&] { return assets_.GetDownloadInformationOfBundleGroup(world); };
  // Compares with the state before the round. In the background any additional byte is progress,
  // while for Loaded the download must be well ahead, so that a trickle does not keep a caller
  // waiting without end. A goal just reached gives false, which spares the pause because the loop
  // ends anyway.
  auto getsFurther = [&](const zeph::BundleGroupDownloadInformation& had) {
    if (isReached()) return false;
    return goal == Goal::OnDevice ? arrived().downloadedBytes > had.downloadedBytes : arrived().IsWellAheadOf(had);
  };
  // The count is not set back by progress: two rounds without any, one with some and a third
  // without end the loop.
  for (int tried = 0; tried < tries && !isReached();) {
    const auto had = arrived();
    logger_.I("Ensuring next world bundles: <b>" + world + "</b>");
    auto tracker = bundles_.EnsureBundlesOfWorld(world, AssetDownloaded());
    if (!co_await tracker->GetAwaiter(token).quietly()) {
      // Ceasing to wait does not by itself stop the tracker's work, so it is cancelled explicitly.
      tracker->Cancel();
      logger_.I("Ensuring next world bundles <b>Cancelled</b>: <b>" + world + "</b>");
      co_return false;
    }
    logger_.I("Ensuring next world bundles  <b>Completed</b>: <b>" + world + "</b>");
    if (!getsFurther(had))
      ++tried;
    else if (!co_await seconds(1, TimeKind::Real, token).quietly())  // in which others have their turn
      co_return false;
  }
  // Asked once more, as the loop also ends when the tries are used up.
  co_return isReached();
}

zeph::DownloadCallback WorldDownloadSteps::AssetDownloaded() {
  // The callback is handed to downloads that may outlast this object, so it holds a Ref, which is
  // tested before each event, and not a bare pointer.
  return [self = Ref(*this)](int result, float time, const std::string& assetName, const std::string& worldId) {
    if (self) self->signals_.fire(universe::PacksBundleDownloadEvent{result, time, assetName, worldId});
  };
}

bool WorldDownloadSteps::Fail(const char* message) {
  // The exception is made without being thrown, so the handler gets it while the caller simply
  // goes on with false.
  errors_.FromException(std::make_exception_ptr(zeph::AssetProviderException(message, 0)),
                        {.crashMessage = message, .worldId = ""});
  return false;
}

}  // namespace ladle::world
