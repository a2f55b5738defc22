#include "foundation/assets/trackable_asset_provider.hpp"

namespace ladle::zeph::inline asset_provider {

TrackableAssetProvider::TrackableAssetProvider(IZephLogger& logger, IAssetProvider& backEnd)
    : backEnd_(backEnd), iconProvider_(makeOwned<IconProvider>(logger, backEnd)) {}

TrackableAssetProvider::~TrackableAssetProvider() {
  Dispose();
}

// Counted

void TrackableAssetProvider::Holdings::Add(const std::string& address) {
  references.AddReference(address);
  taken.AddReference(address);
}

template <class Release>
bool TrackableAssetProvider::Holdings::Remove(const std::string& address, Release release) {
  if (!references.HasReference(address)) return false;
  references.RemoveReference(address);
  if (references.HasReference(address)) return true;
  while (taken.HasReference(address)) {
    taken.RemoveReference(address);
    release(address);
  }
  return true;
}

std::shared_ptr<const void> TrackableAssetProvider::LoadOf(const AssetKind& kind, const std::string& assetName) {
  assets_.Add(assetName);
  return backEnd_.LoadOf(kind, assetName);
}

Assets TrackableAssetProvider::LoadWithSubAssetsOf(const AssetKind& kind, const std::string& assetName) {
  assets_.Add(assetName);
  return backEnd_.LoadWithSubAssetsOf(kind, assetName);
}

AssetRequest TrackableAssetProvider::LoadAsyncOf(const AssetKind& kind, const std::string& assetName) {
  assets_.Add(assetName);
  return backEnd_.LoadAsyncOf(kind, assetName);
}

Task<Asset<Sprite>> TrackableAssetProvider::LoadIcon(std::string iconName, CancelToken token) {
  icons_.Add(iconName);
  return iconProvider_->LoadIcon(std::move(iconName), std::move(token));
}

void TrackableAssetProvider::ReleaseAsset(const std::string& assetName) {
  if (assets_.Remove(assetName, [this](auto& address) { backEnd_.ReleaseAsset(address); })) return;
  icons_.Remove(assetName, [this](auto& name) { iconProvider_->ReleaseIcon(name); });
}

void TrackableAssetProvider::ReleaseRemaining() {
  for (Holdings* holdings : {&assets_, &icons_})
    for (auto& [address, count] : holdings->references.GenerateReferenceArray())
      for (int i = 0; i < count; ++i) ReleaseAsset(address);
}

std::int32_t TrackableAssetProvider::GetDependencyCount(const std::string& assetName) {
  if (auto count = assets_.references.GetReferenceCount(assetName); count > 0) return count;
  return std::max(0, icons_.references.GetReferenceCount(assetName));
}

std::vector<std::pair<std::string, std::int32_t>> TrackableAssetProvider::Held() const {
  auto all = assets_.references.GenerateReferenceArray();
  for (auto& icon : icons_.references.GenerateReferenceArray()) all.push_back(icon);
  std::erase_if(all, [](auto& one) { return one.second == 0; });
  return all;
}

// Handed on

SharedTracker<> TrackableAssetProvider::Initialize(const std::string& intendedBundleVersion,
                                                   DownloadCallback downloadCallback, bool assignVersionProvider,
                                                   const std::string& bucketURI) {
  return backEnd_.Initialize(intendedBundleVersion, std::move(downloadCallback), assignVersionProvider, bucketURI);
}
Task<> TrackableAssetProvider::WaitForInitializationComplete(CancelToken token) {
  return backEnd_.WaitForInitializationComplete(std::move(token));
}
SharedTracker<LoadedSceneHandle> TrackableAssetProvider::LoadSceneAsync(const std::string& assetName,
                                                                        SceneLoadMode mode, bool activateOnLoad,
                                                                        const std::string& bundleGroup) {
  return backEnd_.LoadSceneAsync(assetName, mode, activateOnLoad, bundleGroup);
}
SharedTracker<> TrackableAssetProvider::UnloadSceneAsync(const LoadedSceneHandle& handle) {
  return backEnd_.UnloadSceneAsync(handle);
}
bool TrackableAssetProvider::BundleGroupIsOnlyDownloaded(const std::string& bundleGroupId) {
  return backEnd_.BundleGroupIsOnlyDownloaded(bundleGroupId);
}
bool TrackableAssetProvider::BundleGroupIsLoadedOrDownloaded(const std::string& bundleGroupId) {
  return backEnd_.BundleGroupIsLoadedOrDownloaded(bundleGroupId);
}
bool TrackableAssetProvider::BundleGroupIsFullyLoaded(const std::string& bundleGroupId) {
  return backEnd_.BundleGroupIsFullyLoaded(bundleGroupId);
}
BundleGroupDownloadInformation TrackableAssetProvider::GetDownloadInformationOfBundleGroup(
    const std::string& bundleGroupId) {
  return backEnd_.GetDownloadInformationOfBundleGroup(bundleGroupId);
}

// Not for single consumers

SharedTracker<> TrackableAssetProvider::EnsureBundleGroupIsLoaded(const std::string&, DownloadCallback) {
  return AssetProgressTracker<bool>::CompleteTracker(true);
}
Assets TrackableAssetProvider::LoadAllOf(const AssetKind& kind, const std::string&) {
  throw UnsupportedAssetProviderMethodException("LoadAll", kind, "TrackableAssetProvider");
}
void TrackableAssetProvider::ChangeTrackingState(bool) {
  throw std::logic_error("The method or operation is not implemented.");
}

}  // namespace ladle::zeph::inline asset_provider
