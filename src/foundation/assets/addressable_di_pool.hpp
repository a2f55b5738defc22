#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/object.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline pooling {

/// Pool settings as a prefab has them.
struct MemoryPoolSettings {
  enum class PoolExpandMethods { OneAtATime, Double, Disabled };
  friend ENUM(PoolExpandMethods, OneAtATime, Double, Disabled);
  int InitialSize = 0, MaxSize = 2147483647;  // of those that lie idle
  PoolExpandMethods ExpandMethod = PoolExpandMethods::OneAtATime;
  DESCRIBED(MemoryPoolSettings);
};

/// What all AddressableDiPools are, whatever they lend.
class AddressablePool : public Lifetime, public IDisposable {
 public:
  ~AddressablePool() override;

  /// Loads the prefab and makes the first items below the parent. A second call for an address ends at once, even while
  /// the first is loading. After a failure, which is logged, the address may be tried again.
  Task<> CreatePool(std::string address, Ref<Object> parent);
  /// False while it loads. An address that is not even loading is logged, once.
  bool PoolReady(const std::string& address);
  bool IsLoading(const std::string& address) const;
  /// Items stay in their scene.
  void Dispose() override;

 protected:
  using Finder = Component* (*)(Object&);
  AddressablePool(std::string_view type, Finder find, MemoryPoolSettings settings,
                  Owned<ITrackableAssetProvider> assets, IZephLogger& logger);
  Component* SpawnItem(const std::string& address, std::function<void()> createEndCallback);
  void DespawnItem(const std::string& address, Component* component);

 private:
  struct PoolData;
  void Grow(PoolData& pool, int by);

  std::string type_;
  Finder find_;
  MemoryPoolSettings settings_;
  Owned<ITrackableAssetProvider> assets_;
  IZephLogger& logger_;
  std::map<std::string, std::shared_ptr<PoolData>> pools_;
  std::vector<std::string> missed_;
  CancelSource disposal_;
};

/// Lends objects of prefabs whose root has a T, one pool for each address. Idle ones are switched off.
///
///   container.bind<AddressableDiPool<Customer>>().asInterfaces().given(settings_);
template <class T>
class AddressableDiPool final : public AddressablePool {
 public:
  INJECTED(AddressableDiPool, (MemoryPoolSettings settings, Owned<ITrackableAssetProvider> assets, IZephLogger& logger))
      : AddressablePool(
            typeKey<T>.name, [](Object& object) -> Component* { return object.get<T>(); }, settings, std::move(assets),
            logger) {}

  /// Switched on. None before the pool is ready; while it is loading, the callback is kept for when it is.
  T* Spawn(const std::string& address, std::function<void()> createEndCallback = nullptr) {
    return static_cast<T*>(SpawnItem(address, std::move(createEndCallback)));
  }
  /// Back below the pool's parent.
  void Despawn(const std::string& address, T* component) { DespawnItem(address, component); }
};

}  // namespace ladle::zeph::inline pooling
