#pragma once
#include <map>
#include <set>

#include "engine/bundles/addressable_assets.hpp"
#include "engine/prefab/prefab.hpp"
#include "engine/scene/object.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::zeph::inline addressables {

/// Assets straight from the content's folders, counted here. It knows no groups, versions and downloads: what start-up
/// wants of those is refused, so the game itself runs on PacksAssetProvider.
class AddressableAssetLoaderSystem final : public Lifetime, public IAssetProvider {
 public:
  INJECTED(AddressableAssetLoaderSystem, (AddressableAssets & system, Stage& stage, IZephLogger& logger))
      : system_(system), stage_(stage), logger_(logger) {}

  /// Throws for an address that does not exist. Those who wait for one load share it.
  AssetRequest LoadAsyncOf(const AssetKind& kind, const std::string& assetName) override;
  void ReleaseAsset(const std::string& assetName) override;
  std::int32_t GetDependencyCount(const std::string& assetName) override;
  SharedTracker<LoadedSceneHandle> LoadSceneAsync(const std::string& assetName, SceneLoadMode mode, bool activateOnLoad,
                                                  const std::string& bundleGroup) override;
  SharedTracker<> UnloadSceneAsync(const LoadedSceneHandle& handle) override;

  /// Makes an object of the prefab when it has been loaded, and tells of its first component of that kind.
  template <class T>
  void InstantiateObject(const std::string& address, std::function<void(T&)> createdCallback, Object& parent) {
    Instantiate(address, parent, [createdCallback](Object& made) {
      if (T* component = made.get<T>()) createdCallback(*component);
    });
  }
  static std::string HashAddressLabel(const std::string& address, const std::string& label) {
    return address + "_" + label;
  }
  static std::string DetailedProgress(const std::string& address, const AddressableAssets::Handle& handle);

  // Nothing to do
  SharedTracker<> Initialize(const std::string&, DownloadCallback, bool, const std::string&) override {
    return AssetProgressTracker<>::Complete();
  }
  SharedTracker<> EnsureBundleGroupIsLoaded(const std::string&, DownloadCallback) override {
    return AssetProgressTracker<>::Complete();
  }
  std::int32_t ManifestType() override { return 0; }
  BundleGroupDownloadInformation GetDownloadInformationOfBundleGroup(const std::string&) override { return {}; }

  // Refused
  Assets LoadAllOf(const AssetKind& kind, const std::string& bundleName) override;
  std::shared_ptr<const void> LoadOf(const AssetKind& kind, const std::string& assetName) override;
  Assets LoadWithSubAssetsOf(const AssetKind& kind, const std::string& assetName) override;
  bool DoesAssetExist(const std::string& assetName) override;
  void ChangeTrackingState(bool state) override;
  bool IsUsingLocalManifest() override;
  Task<> WaitForInitializationComplete(CancelToken token) override;
  void SetRemoteConnection(bool allowed) override;
  bool BundleGroupIsOnlyDownloaded(const std::string& bundleGroupId) override;
  bool BundleGroupIsLoadedOrDownloaded(const std::string& bundleGroupId) override;
  bool BundleGroupIsFullyLoaded(const std::string& bundleGroupId) override;

 private:
  struct Loaded {
    std::shared_ptr<AddressableAssets::Handle> handle;
    const std::type_info* type;
    std::int32_t dependencyCount = 0;  // those who wait included
    Subscription completed{};
  };
  void Complete(const std::string& address);
  void Instantiate(const std::string& address, Object& parent, std::function<void(Object&)> created);

  AddressableAssets& system_;
  Stage& stage_;
  IZephLogger& logger_;
  std::map<std::string, Loaded> handles_;  // by address
  std::set<std::shared_ptr<SceneLoading>> sceneHandles_;
};

}  // namespace ladle::zeph::inline addressables
