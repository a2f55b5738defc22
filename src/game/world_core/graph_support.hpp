#pragma once
#include "flow/interfaces/flow_graph_trigger_filter.hpp"
#include "flow/interfaces/persistent_data_store_controller.hpp"
#include "game/data/persistent_data.hpp"
#include "kernel/injected.hpp"

namespace ladle {
namespace universe {
class IWorldManager;
}
namespace zeph::inline logging {
class IZephLogger;
}
inline namespace data {
struct PersistentStateData;
struct PersistentUniverseStateData;
}  // namespace data
}  // namespace ladle

/// What a world offers to the flow graphs that run in it.
namespace ladle::world {

inline namespace controllers {

/// Changes count for no save: they are written with the next one.
class PersistentDataStoreController final : public zeph::IPersistentDataStoreController {
 public:
  INJECTED(PersistentDataStoreController,
           (PersistentStateData & state, PersistentUniverseStateData& universeState, zeph::IZephLogger& logger));

  Value GetValue(zeph::PersistentScope scope, const std::string& name) const override;
  void SetValue(zeph::PersistentScope scope, const std::string& name, const Value& value) override;
  bool HasValue(zeph::PersistentScope scope, const std::string& name) const override;
  void RemoveValue(zeph::PersistentScope scope, const std::string& name) override;

 private:
  using Store = zeph::SerializableDictionary<std::string, PersistentDataStoreObject>;
  /// None, and a line in the log, for a scope that does not exist.
  Store* StoreOf(zeph::PersistentScope scope) const;

  Store &worldStore_, &universeStore_;
  zeph::IZephLogger& logger_;
};

}  // namespace controllers

/// Graphs that are meant for one world start in no other.
class FlowGraphWorldFilter final : public zeph::IFlowGraphTriggerFilter {
 public:
  INJECTED(FlowGraphWorldFilter, (const universe::IWorldManager& world)) : world_(world) {}
  bool ApplyFilter(const zeph::FlowGraphTrigger& graphTrigger) const override;

 private:
  const universe::IWorldManager& world_;
};

}  // namespace ladle::world
