#pragma once
#include <string>
#include <vector>

#include "flow/graphs/flow_graph_asset.hpp"
#include "flow/graphs/flow_node_result.hpp"
#include "kernel/value.hpp"

namespace ladle::zeph::inline flow {

/// A graph that signals or timers start: a file in "graphs/".
struct FlowGraphData {
  std::string identifier;  // its address; by itself the graph's name, which is that of its file
  FlowGraphAsset flowGraph;
  std::string queueIdentifier;  // empty: it runs at once, and ends with the session

  void afterRead();
  DESCRIBED(FlowGraphData);
};

/// What a run of such a graph begins with.
struct FlowGraphStart {
  /// These fields of the record are the graph's inputs, each by its name and by its label: "CurrentLevel" and
  /// "Current Level".
  std::vector<std::string> eventFields{};
  Value eventData{};
  Checkpoint checkpoint{};
  std::string checkpointContext{};
  std::string worldId{};  // the only world in which a stored run resumes; empty: any
};

}  // namespace ladle::zeph::inline flow
