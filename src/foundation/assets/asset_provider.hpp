#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/bundles/asset_makers.hpp"
#include "engine/bundles/scene_loading.hpp"
#include "engine/forward.hpp"
#include "foundation/assets/asset_progress_tracker.hpp"
#include "foundation/errors/component_exception.hpp"

namespace ladle::zeph::inline asset_provider {

/// A loaded asset. It lives as long as somebody holds it, also beyond its release.
template <class T>
using Asset = std::shared_ptr<const T>;

struct LoadedSceneHandle {
  std::string SceneName;
  std::int32_t SceneHandle = 0;  // Scene::id()
};

struct BundleGroupDownloadInformation {
  std::int64_t downloadedBytes = 0;
  std::int32_t downloadedBundles = 0;
  std::int64_t totalBytes = 0;
  std::int32_t totalBundles = 0;

  /// Whether a line that is not as good as dead has brought something since.
  bool IsWellAheadOf(const BundleGroupDownloadInformation& before) const;
};

/// Told of each bundle that was fetched: its result (a BundleErrorCode), how many seconds it took, its name and its
/// group, which for a world's content is the world's id.
using DownloadCallback =
    std::function<void(std::int32_t result, float time, const std::string& assetName, const std::string& worldId)>;

/// A load in the background, as a back-end hands it over.
struct AssetRequest {
  AssetProgressTracker<>::Sampling sampling;
  std::function<std::shared_ptr<const void>()> result;
};

/// Where all assets come from, by their addresses. There is one for the whole game, which counts how often each asset
/// was loaded and frees it with its last release. Start-up, worlds and downloads use it; everybody else wants an
/// ITrackableAssetProvider of their own.
class IAssetProvider {
 public:
  virtual ~IAssetProvider() = default;

  /// Whether assets are watched after their release.
  virtual void ChangeTrackingState(bool state) = 0;
  /// Finds out which bundles there are. Without a tracker, that is going on already.
  virtual SharedTracker<> Initialize(const std::string& intendedBundleVersion, DownloadCallback downloadCallback,
                                     bool assignVersionProvider, const std::string& bucketURI) = 0;
  /// Whether it knows only what is on the device.
  virtual bool IsUsingLocalManifest() = 0;
  virtual std::int32_t ManifestType() = 0;
  virtual Task<> WaitForInitializationComplete(CancelToken token) = 0;

  // Assets: nullptr where there is none. Every load except LoadAll takes a reference, even if it finds nothing.
  template <class T>
  std::vector<Asset<T>> LoadAll(const std::string& bundleName) {
    return As<T>(LoadAllOf(assetKind<T>(), bundleName));
  }
  template <class T>
  Asset<T> Load(const std::string& assetName) {
    return std::static_pointer_cast<const T>(LoadOf(assetKind<T>(), assetName));
  }
  template <class T>
  std::vector<Asset<T>> LoadWithSubAssets(const std::string& assetName) {
    return As<T>(LoadWithSubAssetsOf(assetKind<T>(), assetName));
  }
  template <class T>
  SharedTracker<Asset<T>> LoadAsync(const std::string& assetName) {
    AssetRequest request = LoadAsyncOf(assetKind<T>(), assetName);
    return makeOwned<AssetProgressTracker<Asset<T>>>(std::move(request.sampling), [result = std::move(request.result)] {
      return std::static_pointer_cast<const T>(result());
    });
  }

  virtual SharedTracker<LoadedSceneHandle> LoadSceneAsync(const std::string& assetName, SceneLoadMode mode,
                                                          bool activateOnLoad, const std::string& bundleGroup) = 0;
  virtual SharedTracker<> UnloadSceneAsync(const LoadedSceneHandle& handle) = 0;
  virtual bool DoesAssetExist(const std::string& assetName) = 0;
  virtual void ReleaseAsset(const std::string& assetName) = 0;
  virtual std::int32_t GetDependencyCount(const std::string& assetName) = 0;

  /// Downloads what the device lacks of the group, and loads it.
  virtual SharedTracker<> EnsureBundleGroupIsLoaded(const std::string& bundleGroup,
                                                    DownloadCallback downloadCallback) = 0;
  /// The player waits for this group now: whatever else is being downloaded gives way to it, and goes on later.
  virtual void PutBundleGroupFirst(const std::string& /*bundleGroupId*/) {}
  /// Whether anything may be downloaded.
  virtual void SetRemoteConnection(bool allowed) = 0;
  virtual bool BundleGroupIsOnlyDownloaded(const std::string& bundleGroupId) = 0;
  virtual bool BundleGroupIsLoadedOrDownloaded(const std::string& bundleGroupId) = 0;
  virtual bool BundleGroupIsFullyLoaded(const std::string& bundleGroupId) = 0;
  virtual BundleGroupDownloadInformation GetDownloadInformationOfBundleGroup(const std::string& bundleGroupId) = 0;

  // The same loads for those who hand them on without knowing the type.
  virtual Assets LoadAllOf(const AssetKind& kind, const std::string& bundleName) = 0;
  virtual std::shared_ptr<const void> LoadOf(const AssetKind& kind, const std::string& assetName) = 0;
  virtual Assets LoadWithSubAssetsOf(const AssetKind& kind, const std::string& assetName) = 0;
  virtual AssetRequest LoadAsyncOf(const AssetKind& kind, const std::string& assetName) = 0;

 private:
  template <class T>
  static std::vector<Asset<T>> As(const Assets& assets) {
    std::vector<Asset<T>> all;
    for (auto& asset : assets) all.push_back(std::static_pointer_cast<const T>(asset));
    return all;
  }
};

/// Icons by name, such as ShopIcons[Gem]: the sprite Gem of the atlas at the address ShopIcons.
class IIconProvider {
 public:
  virtual ~IIconProvider() = default;
  /// Yields nullptr when there is no such icon, or when the wait was cancelled.
  virtual Task<Asset<Sprite>> LoadIcon(std::string iconName, CancelToken token) = 0;
  virtual void ReleaseIcon(const std::string& iconName) = 0;
};

/// A consumer's own way to assets and icons, which remembers what it holds. Ask for an
/// `Owned<ITrackableAssetProvider>`: when that ends, everything it still holds is given back.
class ITrackableAssetProvider : public IAssetProvider, public IIconProvider {
 public:
  /// Gives back everything; one may go on loading.
  virtual void ReleaseRemaining() = 0;
  virtual void Dispose() = 0;
};

class UnsupportedAssetProviderMethodException : public std::logic_error {
 public:
  UnsupportedAssetProviderMethodException() : std::logic_error("not supported") {}
  UnsupportedAssetProviderMethodException(std::string_view methodName, std::string_view callerName);
  /// For loads of a type: "Load<Sprite>".
  UnsupportedAssetProviderMethodException(std::string_view methodName, const AssetKind& kind,
                                          std::string_view callerName);
};

/// A failure of assets on its way to the error handler, with one of its codes.
class AssetProviderException : public ComponentException {
 public:
  AssetProviderException(std::string_view errorMessage, std::int32_t errorCode);
};

}  // namespace ladle::zeph::inline asset_provider
