#pragma once

#include "flow/interfaces/flow_graph_trigger_filter.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

/// Graphs that are meant for one world start in no other.
class FlowGraphWorldFilter final : public zeph::IFlowGraphTriggerFilter {
 public:
  INJECTED(FlowGraphWorldFilter, (const universe::IWorldManager& world)) : world_(world) {}
  bool ApplyFilter(const zeph::FlowGraphTrigger& graphTrigger) const override;

 private:
  const universe::IWorldManager& world_;
};

}  // namespace ladle::world
