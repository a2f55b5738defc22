/*
 * Loads assets and scenes from content files by address. The constructor turns the release plan
 * into a map from address to file, which does not change afterwards. Both kinds of load look
 * there, hand back a shared object at once and let a coroutine fill it in a frame later. Content,
 * makers, prefabs and stage are held by reference and must outlive it.
 */
#include "engine/bundles/addressable_assets.hpp"

#include "engine/content/content.hpp"
#include "engine/scene/stage.hpp"
#include "kernel/waits.hpp"

namespace ladle {

AddressableAssets::AddressableAssets(Content& content, const AssetMakers& makers, Prefabs& prefabs, Stage& stage)
    : content_(content), makers_(makers), prefabs_(prefabs), stage_(stage) {
  auto release = content.get<BundleRelease>("bundles.json");
  // Without a release the map stays empty, so every address is unknown.
  if (!release) return;
  for (BundledFile& one : planBundles(content, release->groups))
    if (!one.address.empty()) files_.emplace(std::move(one.address), std::move(one.file));
}

std::shared_ptr<AddressableAssets::Handle> AddressableAssets::load(const AssetKind& kind, const std::string& address) {
  auto file = files_.find(address);
  if (file == files_.end()) return nullptr;
  auto handle = std::make_shared<Handle>();
  handle->address = address;
  handle->size = std::int64_t(std::filesystem::file_size(content_.file(file->second)));
  finish(handle, kind, file->second).forget();
  return handle;
}

// Takes its arguments by value, since what the caller refers to may be gone when it resumes.
Task<> AddressableAssets::finish(std::shared_ptr<Handle> handle, AssetKind kind, std::string file) {
  co_await nextFrame();
  handle->assets = makers_.make(kind, {handle->address, std::move(file)});
  handle->status = handle->assets.empty() ? Handle::Status::Failed : Handle::Status::Succeeded;
  handle->progress = 1;
  // Comes last, so that listeners find assets, status and progress settled.
  handle->completed();
}

std::shared_ptr<SceneLoading> AddressableAssets::loadScene(const std::string& address, SceneLoadMode mode) {
  auto loading = std::make_shared<SceneLoading>();
  // An unknown address is done at once, with no scene set.
  loading->isDone = !files_.contains(address);
  if (!loading->isDone) finishScene(loading, address, mode).forget();
  return loading;
}

Task<> AddressableAssets::finishScene(std::shared_ptr<SceneLoading> loading, std::string address, SceneLoadMode mode) {
  co_await nextFrame();
  // loadScene() has found the address already and entries are never removed, so this find() cannot
  // miss.
  loading->scene = openScene(stage_, prefabs_, address, files_.find(address)->second, mode).id();
  loading->progress = 1;
  loading->isDone = true;
}

}  // namespace ladle
