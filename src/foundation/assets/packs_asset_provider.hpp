#pragma once
#include "engine/forward.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::zeph::inline packs_loader {

/// Assets from the bundle system: what the game runs on. Loads always count as successful; what could not be loaded
/// shows as an absent result.
class PacksAssetProvider : public Lifetime, public IAssetProvider {
 public:
  INJECTED(PacksAssetProvider, (BundleSystem & bundles, Stage& stage)) : bundles_(bundles), stage_(stage) {}

  void ChangeTrackingState(bool state) override;
  SharedTracker<> Initialize(const std::string& intendedBundleVersion, DownloadCallback downloadCallback,
                             bool assignVersionProvider, const std::string& bucketURI) override;
  bool IsUsingLocalManifest() override;
  std::int32_t ManifestType() override;
  Task<> WaitForInitializationComplete(CancelToken token) override;

  Assets LoadAllOf(const AssetKind& kind, const std::string& bundleName) override;
  std::shared_ptr<const void> LoadOf(const AssetKind& kind, const std::string& assetName) override;
  Assets LoadWithSubAssetsOf(const AssetKind& kind, const std::string& assetName) override;
  AssetRequest LoadAsyncOf(const AssetKind& kind, const std::string& assetName) override;
  /// Throws when there is no such scene. It is active as soon as it is loaded.
  SharedTracker<LoadedSceneHandle> LoadSceneAsync(const std::string& assetName, SceneLoadMode mode, bool activateOnLoad,
                                                  const std::string& bundleGroup) override;
  SharedTracker<> UnloadSceneAsync(const LoadedSceneHandle& handle) override;
  bool DoesAssetExist(const std::string& assetName) override;
  void ReleaseAsset(const std::string& assetName) override;
  std::int32_t GetDependencyCount(const std::string& assetName) override;

  SharedTracker<> EnsureBundleGroupIsLoaded(const std::string& bundleGroup, DownloadCallback downloadCallback) override;
  void PutBundleGroupFirst(const std::string& bundleGroupId) override;
  void SetRemoteConnection(bool allowed) override;
  bool BundleGroupIsOnlyDownloaded(const std::string& bundleGroupId) override;
  bool BundleGroupIsLoadedOrDownloaded(const std::string& bundleGroupId) override;
  bool BundleGroupIsFullyLoaded(const std::string& bundleGroupId) override;
  BundleGroupDownloadInformation GetDownloadInformationOfBundleGroup(const std::string& bundleGroupId) override;

 private:
  BundleSystem& bundles_;
  Stage& stage_;
  SharedTracker<> tracker_;  // of the initialisation under way
};

}  // namespace ladle::zeph::inline packs_loader
