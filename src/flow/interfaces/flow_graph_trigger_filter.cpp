/*
 * Lists the fields of the trigger types for the kernel's macros that describe them.
 */
#include "flow/interfaces/flow_graph_trigger_filter.hpp"

#include "kernel/class.hpp"

namespace ladle::zeph::inline flow {

CLASS_SPACE("ZephPlugins.ZephFlow")
FIELDS_OF(FlowGraphTrigger, EventTrigger, targetGraphs, worldId)
FIELDS(FlowGraphTriggerData, graphTriggers)

}  // namespace ladle::zeph::inline flow
