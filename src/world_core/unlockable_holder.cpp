/*
 * Puts the model of an unlockable into the scene once it is unlocked, at once or when the accessor
 * reports it. SetData comes first, as Place works with what it stored.
 */
#include "world_core/unlockable_holder.hpp"

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/object.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

UnlockableHolder::UnlockableHolder(Prefabs& prefabs, zeph::IZephLogger& logger) : prefabs_(prefabs), logger_(logger) {}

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
  // Place waits a frame before it makes the model, so listeners of unlocked_ are told before the
  // model exists.
  Place().forget();
  unlocked_();
}

Task<> UnlockableHolder::Place() {
  co_await nextFrame();
  // The parent may have gone during the wait.
  if (!parent_) co_return;
  Object& model = prefabs_.make(address_, parent_->scene(), parent_.get());
  auto* unlockable = model.getBelow<IUnlockable>();
  if (!unlockable) {
    logger_.E("Tried to unlock an object with address == " + address_ + " , that has no unlockable on it!");
    co_return;
  }
  unlockable->SetId(id_).forget();
  // Only an unlock that happens while the holder listens is announced to the model.
  if (!alreadyUnlocked_) unlockable->OnUnlocked();
  instantiated_ = true;
}

}  // namespace ladle::world
