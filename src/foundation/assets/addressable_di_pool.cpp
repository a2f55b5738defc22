/*
 * Keeps switched-off objects of a prefab for each address and lends them out, so that a spawn
 * makes a new one only when none lies idle. CreatePool loads the prefab and has Grow fill the idle
 * list; SpawnItem takes from that list and DespawnItem puts back. An address in pools_ whose
 * hasLoaded is false counts as loading, and IsLoading, PoolReady and SpawnItem all go by that.
 * CreatePool has to come first for an address; after disposal, creating and giving back do
 * nothing.
 */
#include "foundation/assets/addressable_di_pool.hpp"

#include <algorithm>
#include <stdexcept>

#include "engine/prefab/prefab.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/contains.hpp"

namespace ladle::zeph::inline pooling {

FIELDS(MemoryPoolSettings, InitialSize, MaxSize, ExpandMethod)

struct AddressablePool::PoolData {
  Ref<Object> parent;
  Asset<Prefab> prefab;
  bool hasLoaded = false;
  // Counts lent and idle items together; Double grows by this number.
  int made = 0;
  std::vector<Ref<Component>> idle;
  std::vector<std::function<void()>> createPoolEndedCallbacks;
};

AddressablePool::AddressablePool(std::string_view type, Finder find, MemoryPoolSettings settings,
                                 Owned<ITrackableAssetProvider> assets, IZephLogger& logger)
    : type_(type), find_(find), settings_(settings), assets_(std::move(assets)), logger_(logger) {}

AddressablePool::~AddressablePool() = default;

Task<> AddressablePool::CreatePool(std::string address, Ref<Object> parent) {
  if (pools_.contains(address) || disposal_.isCancelled()) co_return;
  // Entered before the wait, so that a second call finds the address and returns. The local shared
  // pointer keeps the data alive across the wait, whatever happens to the map.
  auto pool = pools_[address] = std::make_shared<PoolData>();
  pool->parent = parent;
  try {
    pool->prefab = co_await assets_->LoadAsync<Prefab>(address)->GetAwaiter(disposal_.token());
    // A cancelled wait yields an empty prefab instead of throwing, so this has to be asked before
    // the next line, which would take the cancellation for a missing prefab.
    if (disposal_.isCancelled()) co_return;
    if (!pool->prefab) throw std::runtime_error(" there is no prefab " + address);
    Grow(*pool, settings_.InitialSize);
  } catch (const OperationCancelled&) {
    co_return;
  } catch (const std::exception& failure) {
    // With the entry gone, a later CreatePool gets past its first check. The load took a reference
    // even if it found nothing, so that is given back too.
    pools_.erase(address);
    assets_->ReleaseAsset(address);
    logger_.E("Couldnt create pool from AddressableDiPool:CreatePool{0}", {std::string(failure.what())});
    throw;
  }
  // Set before the callbacks run, so that one of them can spawn from this pool at once.
  pool->hasLoaded = true;
  for (auto& callback : std::exchange(pool->createPoolEndedCallbacks, {})) callback();
}

void AddressablePool::Grow(PoolData& pool, int by) {
  for (int i = 0; i < by; ++i) {
    Object& made =
        pool.prefab->make(pool.parent->scene(), pool.parent.get(), [](Object& item) { item.setActive(false); });
    Component* item = find_(made);
    if (!item) {
      made.destroy();
      throw std::runtime_error(" " + made.name() + " is no " + type_);
    }
    pool.idle.emplace_back(item);
    ++pool.made;
  }
}

bool AddressablePool::IsLoading(const std::string& address) const {
  auto found = pools_.find(address);
  return found != pools_.end() && !found->second->hasLoaded;
}

bool AddressablePool::PoolReady(const std::string& address) {
  if (auto found = pools_.find(address); found != pools_.end()) return found->second->hasLoaded;
  // Remembers the address, so that asking each frame does not log each frame.
  if (contains(missed_, address)) return false;
  missed_.push_back(address);
  logger_.E("PoolReady called before create pool is called at PoolType: {0}", {type_});
  return false;
}

Component* AddressablePool::SpawnItem(const std::string& address, std::function<void()> createEndCallback) {
  auto found = pools_.find(address);
  if (found == pools_.end()) {
    logger_.E("Spawn called before create pool is called at PoolType: {0}Address: {1}", {type_, address});
    return nullptr;
  }
  PoolData& pool = *found->second;
  if (!pool.hasLoaded) {
    if (createEndCallback) pool.createPoolEndedCallbacks.push_back(std::move(createEndCallback));
    logger_.I("Spawn called before create pool is completed at PoolType: {0}", {type_});
    return nullptr;
  }
  // Items destroyed while idle leave empty references. They must go before the list is tested, or
  // one of them could be handed out as null.
  std::erase(pool.idle, Ref<Component>());
  if (pool.idle.empty()) {
    using enum MemoryPoolSettings::PoolExpandMethods;
    if (settings_.ExpandMethod == Disabled) throw std::length_error("the pool of " + address + " is used up");
    // With Double and four items, all lent, four more are made: one is lent now and three stay
    // idle. A pool that has made none grows by one, since doubling zero would leave nothing to
    // take.
    Grow(pool, settings_.ExpandMethod == Double ? std::max(pool.made, 1) : 1);
  }
  Component* item = pool.idle.back().get();
  pool.idle.pop_back();
  item->object().setActive(true);
  return item;
}

void AddressablePool::DespawnItem(const std::string& address, Component* component) {
  if (disposal_.isCancelled()) return;
  auto found = pools_.find(address);
  // An item that is idle already is refused; listed twice, it would be lent to two borrowers.
  if (found == pools_.end() || !component || contains(found->second->idle, Ref<Component>(component))) {
    return logger_.E("Despawn on address == {0} is not valid with component == {1}!",
                     {address, component ? component->object().name() : std::string()});
  }
  PoolData& pool = *found->second;
  Object& item = component->object();
  item.setActive(false);
  // MaxSize limits the idle items, not the lent ones: with a limit of 2 and two idle, a third
  // coming back is destroyed. The same happens when the parent is gone, as there is nowhere to
  // keep it.
  if (int(pool.idle.size()) >= settings_.MaxSize || !pool.parent) {
    --pool.made;
    return item.destroy();
  }
  if (item.parent() != pool.parent.get()) item.setParent(pool.parent.get(), Object::Keep::LocalPose);
  pool.idle.emplace_back(component);
}

void AddressablePool::Dispose() {
  if (disposal_.isCancelled()) return;
  disposal_.cancel();
  assets_->Dispose();
  logger_.I("Disposed of pool assets");
}

}  // namespace ladle::zeph::inline pooling
