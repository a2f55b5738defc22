#pragma once
#include <exception>
#include <functional>
#include <string>
#include <vector>

#include "flow/forward.hpp"
#include "kernel/forward.hpp"

namespace ladle::zeph::inline flow {

/// How a run has ended.
struct FlowNodeResult {
  bool IsSuccess = false;
  bool IsCancelled = false;         // between two nodes; a node that the token ends fails with OperationCancelled
  const Class* NodeType = nullptr;  // where it stopped
  std::exception_ptr ThrownException{};

  /// Cancelled, or failed with a cancellation as the innermost cause.
  bool WasInterrupted() const;

  static FlowNodeResult Success() { return {.IsSuccess = true}; }
  static FlowNodeResult Cancel(const Class* nodeType = nullptr) { return {.IsCancelled = true, .NodeType = nodeType}; }
};

enum class NodeProcessorState { Before, After };
/// Watches a run. A node that fails or is cancelled has no After, and the nodes in a loop's body are not seen.
using ExtraProcessor = std::function<void(IFlowNode& node, NodeProcessorState state)>;

/// Where a run stands: the guid of a node, after those of the sub-graph nodes that it lies in.
using Checkpoint = std::vector<std::string>;

}  // namespace ladle::zeph::inline flow
