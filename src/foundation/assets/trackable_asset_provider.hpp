#pragma once
#include "foundation/assets/asset_provider.hpp"
#include "foundation/assets/icon_provider.hpp"
#include "foundation/assets/reference_tracker.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::zeph::inline asset_provider {

/// Counts the loads of one consumer, failed ones too, and passes them on to the game's asset provider. An asset that
/// was loaded several times is given back with the last release.
class TrackableAssetProvider final : public Lifetime, public ITrackableAssetProvider {
 public:
  INJECTED(TrackableAssetProvider, (IZephLogger & logger, IAssetProvider& backEnd));
  ~TrackableAssetProvider() override;

  // Counted
  std::shared_ptr<const void> LoadOf(const AssetKind& kind, const std::string& assetName) override;
  Assets LoadWithSubAssetsOf(const AssetKind& kind, const std::string& assetName) override;
  AssetRequest LoadAsyncOf(const AssetKind& kind, const std::string& assetName) override;
  Task<Asset<Sprite>> LoadIcon(std::string iconName, CancelToken token) override;
  /// Both release what was loaded under the name, assets first. What this consumer does not hold is left alone.
  void ReleaseAsset(const std::string& assetName) override;
  void ReleaseIcon(const std::string& iconName) override { ReleaseAsset(iconName); }
  void ReleaseRemaining() override;
  void Dispose() override { ReleaseRemaining(); }
  /// How often this consumer holds it.
  std::int32_t GetDependencyCount(const std::string& assetName) override;
  /// All that it holds, icons too.
  std::vector<std::pair<std::string, std::int32_t>> Held() const;

  // Handed on
  SharedTracker<> Initialize(const std::string& intendedBundleVersion, DownloadCallback downloadCallback,
                             bool assignVersionProvider, const std::string& bucketURI) override;
  bool IsUsingLocalManifest() override { return backEnd_.IsUsingLocalManifest(); }
  std::int32_t ManifestType() override { return backEnd_.ManifestType(); }
  Task<> WaitForInitializationComplete(CancelToken token) override;
  SharedTracker<LoadedSceneHandle> LoadSceneAsync(const std::string& assetName, SceneLoadMode mode, bool activateOnLoad,
                                                  const std::string& bundleGroup) override;
  SharedTracker<> UnloadSceneAsync(const LoadedSceneHandle& handle) override;
  bool DoesAssetExist(const std::string& assetName) override { return backEnd_.DoesAssetExist(assetName); }
  void SetRemoteConnection(bool allowed) override { backEnd_.SetRemoteConnection(allowed); }
  bool BundleGroupIsOnlyDownloaded(const std::string& bundleGroupId) override;
  bool BundleGroupIsLoadedOrDownloaded(const std::string& bundleGroupId) override;
  bool BundleGroupIsFullyLoaded(const std::string& bundleGroupId) override;
  BundleGroupDownloadInformation GetDownloadInformationOfBundleGroup(const std::string& bundleGroupId) override;

  // Not for single consumers
  /// Succeeds in the next frame without downloading anything.
  SharedTracker<> EnsureBundleGroupIsLoaded(const std::string& bundleGroup, DownloadCallback downloadCallback) override;
  [[noreturn]] Assets LoadAllOf(const AssetKind& kind, const std::string& bundleName) override;
  [[noreturn]] void ChangeTrackingState(bool state) override;

 private:
  /// What is held, and what has to be given back for it.
  struct Holdings {
    ReferenceTracker references, taken;
    void Add(const std::string& address);
    template <class Release>
    bool Remove(const std::string& address, Release release);
  };

  IAssetProvider& backEnd_;
  Owned<IconProvider> iconProvider_;
  Holdings assets_, icons_;
};

}  // namespace ladle::zeph::inline asset_provider
