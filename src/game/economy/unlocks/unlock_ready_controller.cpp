/*
 * Keeps the set of keys that are ready to be unlocked in the persistent state. Add and Remove
 * build the key from a type and an identifier, change the set and fire ReadyToUnlockChangedEvent.
 * When the set would not change they log an error, fire nothing and return false.
 */
#include "game/economy/unlocks/unlock_ready_controller.hpp"

#include "foundation/logging/logger.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

/// Of what there is only one kind, nobody gives an identifier.
static std::string keyOf(UnlockType type, const std::string& identifier) {
  // UnlockController::IsWaiting has the same word as its default identifier, so both sides arrive
  // at the same key. Changing it in one place only would leave the VIP table, cooks and waiters
  // never found as waiting.
  return UnlockableEventKeyGenerator::Generate(type, identifier.empty() ? "static" : identifier);
}
static std::string nameOf(UnlockType type, const std::string& identifier) {
  return "unlockType: " + std::string(enumName(type)) + " & Identifier: " + identifier;
}

UnlockReadyController::UnlockReadyController(zeph::IZephLogger& logger, SignalBus& signals, PersistentStateData& state)
    : logger_(logger), signals_(signals), state_(state) {}

bool UnlockReadyController::HasIdentifier(const std::string& identifier) const {
  // Expects the whole key, not the bare identifier.
  return state_.readyToUnlockHashedIdentifiers.Contains(identifier);
}

bool UnlockReadyController::Add(UnlockType type, const std::string& identifier) {
  std::string key = keyOf(type, identifier);
  if (!state_.readyToUnlockHashedIdentifiers.Add(key)) {
    logger_.E("Trying to add an unlockable to ReadyToUnlocks but it already exists: " + nameOf(type, identifier));
    return false;
  }
  signals_.fireAbstract(ReadyToUnlockChangedEvent{key});
  return true;
}

bool UnlockReadyController::Remove(UnlockType type, const std::string& identifier) {
  std::string key = keyOf(type, identifier);
  if (!state_.readyToUnlockHashedIdentifiers.Remove(key)) {
    logger_.E("Trying to remove an unlockable from Ready To unlocks but it doesnt exist: " + nameOf(type, identifier));
    return false;
  }
  signals_.fireAbstract(ReadyToUnlockChangedEvent{key});
  return true;
}

}  // namespace ladle::world
