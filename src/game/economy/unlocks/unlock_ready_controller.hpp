/*
 * Declares the controller that records what waits for the player's tap. The public methods fix the
 * type and forward to the private Add and Remove, so callers never handle keys except in
 * HasIdentifier. The entries are kept in the persistent state, and each change to them is
 * signalled.
 */
#pragma once
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/interfaces/controllers/unlock_ready_controller.hpp"
#include "game/world_core/unlockable_event_key.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

class UnlockReadyController final : public IUnlockReadyController {
 public:
  INJECTED(UnlockReadyController, (zeph::IZephLogger & logger, SignalBus& signals, PersistentStateData& state));

  // The result of this and the other forwarding methods tells whether the set changed; false means
  // the key was not there to remove, or was there already when adding.
  bool RemoveProductlineFromReadyToUnlocks(const std::string& id) override { return Remove(Type::ProductLine, id); }
  bool RemoveTableFromReadyToUnlocks(const std::string& id) override { return Remove(Type::Table, id); }
  bool RemoveVIPTableFromReadyToUnlocks() override { return Remove(Type::VIPTable); }
  bool RemoveCookFromReadyToUnlocks() override { return Remove(Type::Chef); }
  bool RemoveWaiterFromReadyToUnlocks() override { return Remove(Type::Waiter); }

  bool AddProductlineToReadyToUnlocks(const std::string& id) override { return Add(Type::ProductLine, id); }
  bool AddTableToReadyToUnlocks(const std::string& id) override { return Add(Type::Table, id); }
  bool AddVIPTableToReadyToUnlocks() override { return Add(Type::VIPTable); }
  // Cooks, like waiters, share one key, so only one of them can wait at a time and adding a second
  // returns false.
  bool AddCookToReadyToUnlocks() override { return Add(Type::Chef); }
  bool AddWaiterToReadyToUnlocks() override { return Add(Type::Waiter); }

  bool HasIdentifier(const std::string& identifier) const override;

 private:
  using Type = UnlockType;
  // Leaving out the identifier is meant for types with a single key; an empty one is replaced when
  // the key is built.
  bool Add(UnlockType type, const std::string& identifier = {});
  bool Remove(UnlockType type, const std::string& identifier = {});

  zeph::IZephLogger& logger_;
  SignalBus& signals_;
  PersistentStateData& state_;
};

}  // namespace ladle::world::inline controllers
