/*
 * Swaps the prefab object at a spot and keeps loaded prefabs by address, so that showing a skin
 * again needs no new load. Change removes the old object, loads the new prefab and makes it under
 * the same parent; Release gives up a kept prefab.
 */
#include "game/decoration/skins/game_object_skin_manager.hpp"

#include "engine/prefab/prefab.hpp"

namespace ladle::world::inline decorations {

FIELDS_OF(GameObjectSkinManager, SkinManager, objectInScene_)

Task<bool> GameObjectSkinManager::Change(int skinIndex, Changing how) {
  const SkinData* skin = Showable(skinIndex);
  if (!skin) co_return false;
  // Taken before the object is destroyed, since the new one goes under the same parent.
  Ref<Object> parent = objectInScene_ ? objectInScene_->parent() : nullptr;
  if (objectInScene_) objectInScene_->destroy();
  if (skin->objectAddress.empty()) co_return false;

  auto prefab = co_await LoadPrefab(skin->objectAddress).endedBy(how.token);
  if (!prefab || how.token.isCancelled()) co_return false;
  objectInScene_ = &prefab->make(scene(), parent ? parent.get() : &object());
  if (how.onObjectChanged) how.onObjectChanged(*objectInScene_, how.onAnimationsFinished);
  co_return true;
}

Task<zeph::Asset<Prefab>> GameObjectSkinManager::LoadPrefab(std::string address) {
  if (auto kept = Loaded(address)) co_return kept;
  zeph::Asset<Prefab> prefab = co_await assets_->LoadAsync<Prefab>(address)->GetAwaiter();
  // When two loads of one address overlap, the later finds the entry taken and releases its own
  // load, so one ReleaseAsset matches each kept entry.
  bool isKept = prefab && loadedAssets_.try_emplace(address, prefab).second;
  if (!isKept) assets_->ReleaseAsset(address);
  co_return prefab;
}

zeph::Asset<Prefab> GameObjectSkinManager::Loaded(const std::string& address) const {
  auto kept = loadedAssets_.find(address);
  return kept == loadedAssets_.end() ? nullptr : kept->second;
}

void GameObjectSkinManager::Release(const std::string& address) {
  if (loadedAssets_.erase(address)) assets_->ReleaseAsset(address);
}

}  // namespace ladle::world::inline decorations
