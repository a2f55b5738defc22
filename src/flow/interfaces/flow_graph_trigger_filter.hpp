#pragma once
#include <string>
#include <vector>

#include "flow/triggers/event_trigger.hpp"

namespace ladle::zeph::inline flow {

/// Starts graphs, and hands them the signal's fields that its properties name.
struct FlowGraphTrigger : EventTrigger {
  std::vector<std::string> targetGraphs;  // addresses of FlowGraphData
  std::string worldId;                    // empty: in every world
  DESCRIBED(FlowGraphTrigger);
};

/// The triggers of one container.
struct FlowGraphTriggerData {
  std::vector<FlowGraphTrigger> graphTriggers;
  DESCRIBED(FlowGraphTriggerData);
};

/// Whoever runs graphs may keep some of them from starting.
class IFlowGraphTriggerFilter {
 public:
  virtual ~IFlowGraphTriggerFilter() = default;
  virtual bool ApplyFilter(const FlowGraphTrigger& graphTrigger) const = 0;
};

}  // namespace ladle::zeph::inline flow
