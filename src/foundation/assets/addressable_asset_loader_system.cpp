/*
 * Loads assets and scenes by address and keeps count of who still needs each asset. LoadAsyncOf
 * shares one handle among all requests for a name and adds a reference for each, and ReleaseAsset
 * takes one away and frees the asset with the last. Scenes are kept in a separate set, from
 * loading until UnloadSceneAsync, and are not counted. Instantiate goes round the count entirely.
 * Methods of the provider interface that have no counterpart here throw.
 */
#include "foundation/assets/addressable_asset_loader_system.hpp"

#include <algorithm>

#include "engine/scene/stage.hpp"
#include "foundation/assets/asset_provider_installer.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/class.hpp"

namespace ladle::zeph::inline addressables {

CLASS_SPACE("ZephPlugins.ZephAddressables")

namespace {

const AssetProviderAttribute offered = AssetProviderAttribute::Of<AddressableAssetLoaderSystem>();

using Handle = AddressableAssets::Handle;
constexpr const char* self = "AddressableAssetLoaderSystem";

// Being noreturn, it can stand alone in functions that owe a result.
[[noreturn]] void RefuseNotImplemented() {
  throw std::logic_error("The method or operation is not implemented.");
}

// The request reads the handle anew each time it is asked, so it follows progress without being
// told. Each function shares ownership, so the handle object stays valid for the request even
// after the last release. With no assets, the result is null.
AssetRequest Follow(const std::shared_ptr<Handle>& handle) {
  return {{[handle] { return handle->status != Handle::Status::Running; }, [handle] { return handle->progress; },
           [handle] { return handle->status == Handle::Status::Succeeded; }, [] { return 0; }},
          [handle] { return handle->assets.empty() ? nullptr : handle->assets.front(); }};
}

}  // namespace

// Assets

/// One reference for each load from the moment it is asked for, so a release may come before the asset does.
AssetRequest AddressableAssetLoaderSystem::LoadAsyncOf(const AssetKind& kind, const std::string& assetName) {
  // The name alone is the key; the kind is compared further down.
  auto entry = handles_.find(assetName);
  if (entry == handles_.end()) {
    auto handle = system_.load(kind, assetName);
    // Thrown before anything is recorded, so a bad address leaves no entry behind.
    if (!handle) throw std::runtime_error(std::string(self) + ": Attempted to load invalid address " + assetName);
    // Entered before the listener is added, because Complete looks the address up and must find
    // it.
    entry = handles_.emplace(assetName, Loaded{handle, kind.type}).first;
    entry->second.completed = handle->completed.add([this, assetName] { Complete(assetName); });
  }
  Loaded& loaded = entry->second;
  // Checked before the count goes up, so a refused request holds no reference and needs no
  // release.
  if (*loaded.type != *kind.type) {
    throw std::invalid_argument('"' + assetName + "\" is held as a " + std::string(classOf(*loaded.type).name) +
                                ", not as a " + std::string(classOf(*kind.type).name));
  }
  ++loaded.dependencyCount;
  return Follow(loaded.handle);
}

/// A failed load is held like any other: who asks meanwhile learns of it at once, and the next one tries again.
void AddressableAssetLoaderSystem::Complete(const std::string& address) {
  // at throws for an unknown address, so this must not be called once the entry is erased.
  if (handles_.at(address).handle->status == Handle::Status::Succeeded)
    logger_.I("asset load succeeded! => " + address);
  else
    logger_.E("Dependency couldnt be loaded for address: " + address + " !!");
}

void AddressableAssetLoaderSystem::ReleaseAsset(const std::string& assetName) {
  auto entry = handles_.find(assetName);
  // One release too many is logged and changes nothing.
  if (entry == handles_.end()) return logger_.E("Dependency has already been released! => " + assetName);
  // After two loads the first release leaves 1 and returns; the second reaches 0 and goes on to
  // free the asset.
  if (--entry->second.dependencyCount > 0) return;
  logger_.D("asset unloaded from memory! => " + assetName);
  // Must come before the erase, which destroys the entry that the handle is read from.
  system_.release(*entry->second.handle);
  handles_.erase(entry);
}

std::int32_t AddressableAssetLoaderSystem::GetDependencyCount(const std::string& assetName) {
  auto entry = handles_.find(assetName);
  return entry == handles_.end() ? 0 : entry->second.dependencyCount;
}

void AddressableAssetLoaderSystem::Instantiate(const std::string& address, Object& parent,
                                               std::function<void(Object&)> created) {
  // Not entered in handles_, so GetDependencyCount doesn't see this load and ReleaseAsset doesn't
  // apply to it.
  auto handle = system_.load(assetKind<Prefab>(), address);
  if (!handle) throw std::runtime_error(std::string(self) + ": Attempted to load invalid address " + address);
  // Shared, because the callback has to end a subscription that exists only once add has returned.
  auto listening = std::make_shared<Subscription>();
  *listening = handle->completed.add([handle, listening, created, parent = Ref(parent)] {
    // The parent may have gone during the load, and a failed load has no assets; in either case
    // created is not called. The cast holds because the address was loaded as a Prefab.
    if (parent && !handle->assets.empty())
      created(static_cast<const Prefab*>(handle->assets.front().get())->make(parent->scene(), parent.get()));
    listening->end();
  });
}

std::string AddressableAssetLoaderSystem::DetailedProgress(const std::string& address, const Handle& handle) {
  std::string percent = toText(handle.progress * 100), size = std::to_string(handle.size);
  std::string text = "--Detailed Progress of " + address + "----\nCompleted Progress Percent = " + percent +
                     "% \nDebug Name = " + handle.address + "\nTotal Size = " + size + "\nDownloaded Size = " + size +
                     "\nDownloaded Percent = 100%";
  // Progress runs from 0 to 1, so 0.5 is shown as 50 percent, and the result line appears only at
  // exactly 1. It stays blank if no asset came.
  if (handle.progress == 1) text += "\nResult = " + std::string(handle.assets.empty() ? "" : handle.address);
  return text;
}

// Scenes

SharedTracker<LoadedSceneHandle> AddressableAssetLoaderSystem::LoadSceneAsync(const std::string& assetName,
                                                                              SceneLoadMode mode, bool,
                                                                              const std::string&) {
  auto loading = system_.loadScene(assetName, mode);
  // Kept so that UnloadSceneAsync can later find the load by its scene.
  sceneHandles_.insert(loading);
  // A scene of 0 means there is none, so a load that is done but still has 0 counts as failed.
  AssetProgressTracker<>::Sampling sampling{[loading] { return loading->isDone; },
                                            [loading] { return loading->progress; },
                                            [loading] { return loading->scene != 0; }, [] { return 0; }};
  return makeOwned<AssetProgressTracker<LoadedSceneHandle>>(
      std::move(sampling), [loading, assetName] { return LoadedSceneHandle{assetName, loading->scene}; });
}

SharedTracker<> AddressableAssetLoaderSystem::UnloadSceneAsync(const LoadedSceneHandle& handle) {
  // Loads without a scene are passed over, so a handle holding 0 can't match one of them and is
  // refused.
  auto entry = std::ranges::find_if(sceneHandles_,
                                    [&](auto& one) { return one->scene != 0 && one->scene == handle.SceneHandle; });
  if (entry == sceneHandles_.end()) throw std::invalid_argument("Invalid scene handle");
  // The stage may no longer have the scene; then only the record of it is dropped.
  if (Scene* scene = stage_.find(handle.SceneHandle)) stage_.close(*scene);
  sceneHandles_.erase(entry);
  // Closing happens within this call, so the tracker returned is already complete.
  return AssetProgressTracker<>::Complete();
}

// Refused

Assets AddressableAssetLoaderSystem::LoadAllOf(const AssetKind& kind, const std::string&) {
  // The exception names the method, the kind asked for and this class, which tells the caller
  // which provider refused.
  throw UnsupportedAssetProviderMethodException("LoadAll", kind, self);
}
std::shared_ptr<const void> AddressableAssetLoaderSystem::LoadOf(const AssetKind& kind, const std::string&) {
  throw UnsupportedAssetProviderMethodException("Load", kind, self);
}
Assets AddressableAssetLoaderSystem::LoadWithSubAssetsOf(const AssetKind& kind, const std::string&) {
  throw UnsupportedAssetProviderMethodException("LoadWithSubAssets", kind, self);
}
bool AddressableAssetLoaderSystem::DoesAssetExist(const std::string&) {
  throw UnsupportedAssetProviderMethodException("DoesAssetExist", self);
}
void AddressableAssetLoaderSystem::ChangeTrackingState(bool) {
  RefuseNotImplemented();
}
bool AddressableAssetLoaderSystem::IsUsingLocalManifest() {
  RefuseNotImplemented();
}
// Not a coroutine, as it awaits nothing, so it throws at the call itself and not when the task is
// awaited.
Task<> AddressableAssetLoaderSystem::WaitForInitializationComplete(CancelToken) {
  RefuseNotImplemented();
}
void AddressableAssetLoaderSystem::SetRemoteConnection(bool) {
  RefuseNotImplemented();
}
bool AddressableAssetLoaderSystem::BundleGroupIsOnlyDownloaded(const std::string&) {
  RefuseNotImplemented();
}
bool AddressableAssetLoaderSystem::BundleGroupIsLoadedOrDownloaded(const std::string&) {
  RefuseNotImplemented();
}
bool AddressableAssetLoaderSystem::BundleGroupIsFullyLoaded(const std::string&) {
  RefuseNotImplemented();
}

}  // namespace ladle::zeph::inline addressables
