#pragma once
#include "flow/graphs/flow_node_result.hpp"
#include "foundation/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline flow {

/// A node that a run can resume inside of.
class IResumable {
 public:
  /// For its next execution only.
  virtual void ResumeFromCheckpoint(Checkpoint checkpoint) = 0;

 protected:
  ~IResumable() = default;
};

/// A node that runs others, which are to be watched too.
class IStaticExtraProcessable {
 public:
  virtual void AssignStaticExtraProcessor(ExtraProcessor staticExtraProcessor) = 0;

 protected:
  ~IStaticExtraProcessable() = default;
};

/// Runs the nodes of one graph after another, for GraphRunner, sub-graphs and loops. Nodes that need no time follow
/// each other within a frame, but only so many of them: then the run goes on in the next, and none can freeze the game.
class SequentialNodeRunner final : public Lifetime {
 public:
  SequentialNodeRunner(FlowGraph& graph, IZephLogger& logger, ExtraProcessor extraProcessor = {},
                       ExtraProcessor staticExtraProcessor = {});

  /// From the graph's entry, or from the beginning of the checkpoint's node. It throws nothing: what is wrong with the
  /// graph is logged, and is the result's exception.
  Task<FlowNodeResult> ExecuteGraph(CancelToken token, Checkpoint checkpoint);
  /// From this node until the flow ends. Throws ZephFlowException when a node does not find its next one.
  Task<FlowNodeResult> ExecuteUntilOver(IFlowNode* node, CancelToken token);

  /// Logs a failure that is no node's, and makes a result of it.
  static FlowNodeResult Failed(IZephLogger& logger, const std::string& graphName, std::exception_ptr failure);

 private:
  IFlowNode& GetStartNode() const;
  IFlowNode* FindCheckpoint(const Checkpoint& checkpoint) const;
  IFlowNode* NextAfter(IFlowNode& node) const;
  bool HasDoneEnoughForAFrame() const;
  void RunExtraProcessors(IFlowNode& node, NodeProcessorState state) const;

  Ref<FlowGraph> graph_;
  IZephLogger& logger_;
  ExtraProcessor extraProcessor_, staticExtraProcessor_;
};

}  // namespace ladle::zeph::inline flow
