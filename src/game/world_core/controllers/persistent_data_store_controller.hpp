#pragma once
#include <string>

#include "flow/interfaces/persistent_data_store_controller.hpp"
#include "foundation/collections/serializable_dictionary.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/data/persistent_data.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/lifetime.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline controllers {

/// Changes count for no save: they are written with the next one, or when a queue of graphs asks for it. That is in the
/// end of the frame, since a graph may run in the midst of a change of which others have yet to hear.
class PersistentDataStoreController final : public zeph::IPersistentDataStoreController, public Lifetime {
 public:
  INJECTED(PersistentDataStoreController, (PersistentStateData & state, PersistentUniverseStateData& universeState,
                                           IWorldBoundDataSaver& saver, zeph::IZephLogger& logger));

  Value GetValue(zeph::PersistentScope scope, const std::string& name) const override;
  void SetValue(zeph::PersistentScope scope, const std::string& name, const Value& value) override;
  bool HasValue(zeph::PersistentScope scope, const std::string& name) const override;
  void RemoveValue(zeph::PersistentScope scope, const std::string& name) override;
  void SaveChanges() override;

 private:
  using Store = zeph::SerializableDictionary<std::string, PersistentDataStoreObject>;
  /// None, and a line in the log, for a scope that does not exist.
  Store* StoreOf(zeph::PersistentScope scope) const;
  Task<> SaveAtEndOfFrame();

  Store &worldStore_, &universeStore_;
  IWorldBoundDataSaver& saver_;
  zeph::IZephLogger& logger_;
  bool hasChanges_ = false, isSaveDue_ = false;
};

}  // namespace ladle::world::inline controllers
