#include "game/world_core/controllers/persistent_data_store_controller.hpp"

#include "foundation/logging/logger.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_saver.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

PersistentDataStoreController::PersistentDataStoreController(PersistentStateData& state,
                                                             PersistentUniverseStateData& universeState,
                                                             IWorldBoundDataSaver& saver, zeph::IZephLogger& logger)
    : worldStore_(state.flowGraphDictionary),
      universeStore_(universeState.flowGraphDictionary),
      saver_(saver),
      logger_(logger) {}

PersistentDataStoreController::Store* PersistentDataStoreController::StoreOf(zeph::PersistentScope scope) const {
  if (scope == zeph::PersistentScope::World) return &worldStore_;
  if (scope == zeph::PersistentScope::Universe) return &universeStore_;
  logger_.E("Invalid Scope: {0}", {int(scope)});
  return nullptr;
}

bool PersistentDataStoreController::HasValue(zeph::PersistentScope scope, const std::string& name) const {
  Store* store = StoreOf(scope);
  return store && store->Contains(name);
}

Value PersistentDataStoreController::GetValue(zeph::PersistentScope scope, const std::string& name) const {
  Store* store = StoreOf(scope);
  const PersistentDataStoreObject* entry = store ? store->Find(name) : nullptr;
  if (!entry) return {};
  try {
    // No data can name such a type, and graphs know only this one.
    if (entry->type.find("SerializableDictionary") != std::string::npos)
      return Value::fromText(describe<zeph::SerializableDictionary<std::string, int>>(), entry->value);
    return Value::fromText(entry->type, entry->value);
  } catch (const std::exception&) {
    logger_.E("Cannot Convert From String: " + entry->value + " to type " + entry->type, {}, std::current_exception());
    return {};
  }
}

void PersistentDataStoreController::SetValue(zeph::PersistentScope scope, const std::string& name, const Value& value) {
  Store* store = StoreOf(scope);
  if (!store) return;
  auto entry = PersistentDataStoreObject::FromValue(value);
  if (auto* old = store->Find(name)) entry.type = old->type;
  store->Set(name, std::move(entry));
  hasChanges_ = true;
}

void PersistentDataStoreController::RemoveValue(zeph::PersistentScope scope, const std::string& name) {
  Store* store = StoreOf(scope);
  if (!store) return;
  if (store->Remove(name))
    hasChanges_ = true;
  else
    logger_.E("Tried to remove a key that does not exist: " + name);
}

void PersistentDataStoreController::SaveChanges() {
  if (hasChanges_ && !std::exchange(isSaveDue_, true)) SaveAtEndOfFrame().forget();
}

Task<> PersistentDataStoreController::SaveAtEndOfFrame() {
  co_await endOfFrame();
  hasChanges_ = isSaveDue_ = false;
  saver_.SaveDataToLocal().forget();
}

}  // namespace ladle::world
