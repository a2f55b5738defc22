#pragma once
#include <functional>
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline unlockables {

/// Something that the player unlocks, as its accessor shows it.
class IUnlockableAccessor {
 public:
  virtual ~IUnlockableAccessor() = default;
  virtual const std::string& Identifier() const = 0;
  virtual const std::string& PrefabAddress() const = 0;
  virtual bool IsUnlocked() const = 0;
  /// Called once, when it is unlocked.
  virtual Subscription RegisterToUnlock(std::function<void()> callback) = 0;
};

/// A component of its model.
class IUnlockable {
 public:
  virtual ~IUnlockable() = default;
  virtual Task<> SetId(std::string id) = 0;
  /// Shows the player that it has just been unlocked.
  virtual void OnUnlocked() = 0;
};

/// Puts the model of an item into the world: right away when it is unlocked already, or else when it will be.
class UnlockableHolder final : public Lifetime {
 public:
  INJECTED(UnlockableHolder, (Owned<zeph::ITrackableAssetProvider> assets, zeph::IZephLogger& logger));
  ~UnlockableHolder();

  void SetData(IUnlockableAccessor& unlockableAccessor, Object& parent);
  /// Does not wait for the model.
  Subscription RegisterToUnlock(std::function<void()> callback) { return unlocked_.add(std::move(callback)); }
  /// The item was unlocked from the start, and its model is still on its way.
  bool WaitForInstantiation() const { return alreadyUnlocked_ && isPlacing_; }

 private:
  void Unlock();
  Task<> Place();

  Owned<zeph::ITrackableAssetProvider> assets_;
  zeph::IZephLogger& logger_;
  std::string id_, address_;
  Ref<Object> parent_;
  bool alreadyUnlocked_ = false, isPlacing_ = false;
  Event<> unlocked_;
  Subscription listening_;
};

}  // namespace ladle::world::inline unlockables
