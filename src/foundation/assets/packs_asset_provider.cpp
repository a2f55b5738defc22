/*
 * Carries the IAssetProvider interface over to the bundle system, and the closing of scenes to the
 * stage. Work that takes time is wrapped in trackers, whose lambdas read the bundle system's own
 * operation objects. tracker_ is the state kept here: it is set while an initialisation is under
 * way, and both Initialize and WaitForInitializationComplete go by it.
 */
#include "foundation/assets/packs_asset_provider.hpp"

#include "engine/bundles/bundle_system.hpp"
#include "engine/scene/stage.hpp"
#include "foundation/assets/asset_provider_installer.hpp"
#include "kernel/class.hpp"

namespace ladle::zeph::inline packs_loader {

CLASS_SPACE("ZephPlugins.ZephPacksLoader")

namespace {

// Constructing this constant enters the back-end in the installer's list, where it can be found by
// name.
const AssetProviderAttribute offered = AssetProviderAttribute::Of<PacksAssetProvider>();

using Sampling = AssetProgressTracker<>::Sampling;

Sampling Follow(const std::shared_ptr<BundleOperation>& operation, CancelToken source) {
  // The lambdas share ownership of the operation, which keeps it alive for as long as a tracker
  // can ask about it.
  return {[operation] { return operation->isDone; }, [operation] { return operation->progress; },
          [operation] { return operation->error == BundleErrorCode::Success; },
          [operation] { return int(operation->error); }, std::move(source)};
}

/// For loads, which succeed whatever comes of them.
template <class Loading>
Sampling FollowLoad(const std::shared_ptr<Loading>& loading, CancelToken source) {
  return {[loading] { return loading->isDone; }, [loading] { return loading->progress; }, [] { return true; },
          [] { return 0; }, std::move(source)};
}

}  // namespace

void PacksAssetProvider::ChangeTrackingState(bool state) {
  bundles_.setTracking(state);
}
void PacksAssetProvider::SetRemoteConnection(bool allowed) {
  bundles_.setRemote(allowed);
}
bool PacksAssetProvider::IsUsingLocalManifest() {
  return bundles_.manifest() != BundleSystem::Manifest::Remote;
}
std::int32_t PacksAssetProvider::ManifestType() {
  return std::int32_t(bundles_.manifest());
}

SharedTracker<> PacksAssetProvider::Initialize(const std::string& intendedBundleVersion,
                                               DownloadCallback downloadCallback, bool assignVersionProvider,
                                               const std::string& bucketURI) {
  // A second call while one is under way gets nullptr, not the running tracker, so callers have to
  // check.
  if (tracker_) return nullptr;
  if (assignVersionProvider) bundles_.setVersion([intendedBundleVersion] { return intendedBundleVersion; });
  auto operation = bundles_.initialize(std::move(downloadCallback), bucketURI, BundleSystem::Reload::Yes);
  Sampling sampling = Follow(operation, token());
  // Replaces the plain check from Follow. When the tracker asks for the outcome, tracker_ is
  // cleared, which ends the wait in WaitForInitializationComplete and lets Initialize run again,
  // whether or not it succeeded.
  sampling.success = [this, operation] {
    tracker_ = nullptr;
    return operation->error == BundleErrorCode::Success;
  };
  tracker_ = makeOwned<AssetProgressTracker<>>(std::move(sampling));
  tracker_->AssignCancelAction([operation] { operation->stop.cancel(); });
  return tracker_;
}

Task<> PacksAssetProvider::WaitForInitializationComplete(CancelToken token) {
  co_await nextFrameWhen([this] { return !tracker_; }, token);
}

// Assets

Assets PacksAssetProvider::LoadAllOf(const AssetKind& kind, const std::string& bundleName) {
  return bundles_.loadAll(kind, bundleName);
}
std::shared_ptr<const void> PacksAssetProvider::LoadOf(const AssetKind& kind, const std::string& assetName) {
  Assets assets = bundles_.loadNow(kind, assetName);
  // loadNow returns a list; its first asset stands for the name, and an empty list gives nullptr.
  return assets.empty() ? nullptr : assets.front();
}
Assets PacksAssetProvider::LoadWithSubAssetsOf(const AssetKind& kind, const std::string& assetName) {
  return bundles_.loadNow(kind, assetName);
}
AssetRequest PacksAssetProvider::LoadAsyncOf(const AssetKind& kind, const std::string& assetName) {
  auto loading = bundles_.load(kind, assetName);
  // The result is picked when it is asked for, since the list may still be empty at this point.
  return {FollowLoad(loading, token()),
          [loading] { return loading->assets.empty() ? nullptr : loading->assets.front(); }};
}
bool PacksAssetProvider::DoesAssetExist(const std::string& assetName) {
  return bundles_.exists(assetName);
}
void PacksAssetProvider::ReleaseAsset(const std::string& assetName) {
  // A release before the bundle system is initialised is dropped silently.
  if (bundles_.isInitialized()) bundles_.release(assetName);
}
std::int32_t PacksAssetProvider::GetDependencyCount(const std::string& assetName) {
  return bundles_.references(assetName);
}

// Scenes

SharedTracker<LoadedSceneHandle> PacksAssetProvider::LoadSceneAsync(const std::string& assetName, SceneLoadMode mode,
                                                                    bool, const std::string& bundleGroup) {
  // activateOnLoad stays unnamed because it has no effect here. When no operation comes back, the
  // caller learns it from an exception at once, not through the tracker.
  auto loading = bundles_.loadScene(assetName, mode, bundleGroup);
  if (!loading) throw std::runtime_error("Could not found Scene");
  return makeOwned<AssetProgressTracker<LoadedSceneHandle>>(FollowLoad(loading, token()), [loading, assetName] {
    // A load that ended without a scene yields an empty handle, which the caller has to check for.
    return loading->scene ? LoadedSceneHandle{assetName, loading->scene} : LoadedSceneHandle{};
  });
}

SharedTracker<> PacksAssetProvider::UnloadSceneAsync(const LoadedSceneHandle& handle) {
  Scene* scene = stage_.find(handle.SceneHandle);
  if (!scene) throw std::runtime_error("Couldn't find scene with handle");
  // The lasting scene must stay open, so asking to unload it throws before close is reached.
  if (scene == &stage_.lasting()) throw std::runtime_error("UnloadSceneAsync Operation Returned Null");
  stage_.close(*scene);
  // Closing is not tracked: the caller gets a tracker that is complete from the start.
  return AssetProgressTracker<>::Complete();
}

// Groups

SharedTracker<> PacksAssetProvider::EnsureBundleGroupIsLoaded(const std::string& bundleGroup,
                                                              DownloadCallback downloadCallback) {
  auto operation = bundles_.ensure({bundleGroup}, std::move(downloadCallback));
  SharedTracker<> tracker = makeOwned<AssetProgressTracker<>>(Follow(operation, token()));
  tracker->AssignCancelAction([operation] { operation->stop.cancel(); });
  // Copies the error known at this moment, so an operation that has failed already shows its code
  // straight away.
  tracker->SetErrorCode(int(operation->error));
  return tracker;
}

void PacksAssetProvider::PutBundleGroupFirst(const std::string& bundleGroupId) {
  bundles_.putFirst(bundleGroupId);
}
bool PacksAssetProvider::BundleGroupIsOnlyDownloaded(const std::string& bundleGroupId) {
  return bundles_.isOnlyDownloaded(bundleGroupId);
}
bool PacksAssetProvider::BundleGroupIsLoadedOrDownloaded(const std::string& bundleGroupId) {
  return bundles_.isLoaded(bundleGroupId) || bundles_.isOnlyDownloaded(bundleGroupId);
}
bool PacksAssetProvider::BundleGroupIsFullyLoaded(const std::string& bundleGroupId) {
  return bundles_.isLoaded(bundleGroupId);
}

BundleGroupDownloadInformation PacksAssetProvider::GetDownloadInformationOfBundleGroup(
    const std::string& bundleGroupId) {
  auto amounts = bundles_.amounts(bundleGroupId);
  // The order counts: fetched bytes and bundles first, then the totals. LacksRoomFor subtracts the
  // fetched bytes from the total, so a swap would upset its answer.
  return {amounts.fetchedBytes, amounts.fetchedBundles, amounts.bytes, amounts.bundles};
}

}  // namespace ladle::zeph::inline packs_loader
