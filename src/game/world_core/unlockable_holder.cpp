/*
 * Loads an item's prefab and makes its model under a parent, at once or when the accessor reports
 * the unlock. SetData fills the fields that Place reads, so it sets them before it calls Unlock or
 * subscribes. Unlock does not wait for Place, so listeners may hear of the unlock before the model
 * exists.
 */
#include "game/world_core/unlockable_holder.hpp"

#include "engine/prefab/prefab.hpp"
#include "engine/scene/object.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/while.hpp"

namespace ladle::world {

UnlockableHolder::UnlockableHolder(Owned<zeph::ITrackableAssetProvider> assets, zeph::IZephLogger& logger)
    : assets_(std::move(assets)), logger_(logger) {}
UnlockableHolder::~UnlockableHolder() = default;

void UnlockableHolder::SetData(IUnlockableAccessor& unlockableAccessor, Object& parent) {
  parent_ = parent;
  id_ = unlockableAccessor.Identifier();
  address_ = unlockableAccessor.PrefabAddress();
  alreadyUnlocked_ = unlockableAccessor.IsUnlocked();
  if (alreadyUnlocked_)
    Unlock();
  else
    listening_ = unlockableAccessor.RegisterToUnlock([this] { Unlock(); });
}

void UnlockableHolder::Unlock() {
  Place().forget();
  unlocked_();
}

Task<> UnlockableHolder::Place() {
  While placing(isPlacing_);
  auto prefab = co_await assets_->LoadAsync<Prefab>(address_)->GetAwaiter();
  // Checked after the wait, because the parent may have gone while the prefab was loading.
  if (!prefab || !parent_) co_return;
  Object& model = prefab->make(parent_->scene(), parent_.get());
  auto* unlockable = model.getBelow<IUnlockable>();
  if (!unlockable) {
    logger_.E("Tried to unlock an object with address == " + address_ + " , that has no unlockable on it!");
    co_return;
  }
  unlockable->SetId(id_).forget();
  // Items that were unlocked from the start appear without this show.
  if (!alreadyUnlocked_) unlockable->OnUnlocked();
}

}  // namespace ladle::world
