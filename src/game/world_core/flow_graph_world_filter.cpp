/*
 * Lets a trigger pass when its worldId is empty or equals the current world's identifier exactly.
 */
#include "game/world_core/flow_graph_world_filter.hpp"

#include "game/world_core/interfaces/world_manager.hpp"

namespace ladle::world {

bool FlowGraphWorldFilter::ApplyFilter(const zeph::FlowGraphTrigger& graphTrigger) const {
  return graphTrigger.worldId.empty() || graphTrigger.worldId == world_.WorldIdentifier();
}

}  // namespace ladle::world
