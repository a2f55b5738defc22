#pragma once
#include <string>

namespace ladle::zeph::inline flow {

/// Starts a graph.
struct FlowGraphTrigger {
  std::string worldId;  // empty: in every world
};

/// Whoever runs graphs may keep some of them from starting.
class IFlowGraphTriggerFilter {
 public:
  virtual ~IFlowGraphTriggerFilter() = default;
  virtual bool ApplyFilter(const FlowGraphTrigger& graphTrigger) const = 0;
};

}  // namespace ladle::zeph::inline flow
