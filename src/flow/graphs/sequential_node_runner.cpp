/*
 * Walks a graph node by node, from its entry or a checkpoint, until no next node is left. Each
 * node is put on the guid stack, shown to the processors, executed, shown again and then asked for
 * its successor. Whoever owns the run may end it during a wait or a callback, so graph_ is checked
 * again after these. What goes wrong becomes a result.
 */
#include "flow/graphs/sequential_node_runner.hpp"

#include "flow/graphs/flow_graph.hpp"
#include "flow/variables/blackboard.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/class.hpp"
#include "kernel/clock.hpp"
#include "kernel/waits.hpp"

namespace ladle::zeph::inline flow {
namespace {

constexpr int workOfAFrame = 1000;
constexpr int workOfARecordedNode = 50;  // its checkpoint waits for the disk

/// Keeps a step's guid on the run's stack while it executes.
class OnGuidStack {
 public:
  explicit OnGuidStack(IFlowNode& node) {
    // Only a FlowNode goes on the stack, matching FindCheckpoint(), which accepts no other kind.
    // For the rest graph_ stays empty and the destructor pops nothing.
    if (!dynamic_cast<FlowNode*>(&node)) return;
    graph_ = node.FlowGraph();
    node.Blackboard().GuidStack.push_back(node.Guid());
  }
  ~OnGuidStack() {
    if (graph_) graph_->Blackboard().GuidStack.pop_back();
  }
  OnGuidStack(const OnGuidStack&) = delete;

 private:
  Ref<FlowGraph> graph_;
};

}  // namespace

SequentialNodeRunner::SequentialNodeRunner(FlowGraph& graph, IZephLogger& logger, ExtraProcessor extraProcessor,
                                           ExtraProcessor staticExtraProcessor)
    : graph_(graph),
      logger_(logger),
      extraProcessor_(std::move(extraProcessor)),
      staticExtraProcessor_(std::move(staticExtraProcessor)) {}

FlowNodeResult SequentialNodeRunner::Failed(IZephLogger& logger, const std::string& graphName,
                                            std::exception_ptr failure) {
  logger.E("Error while executing graph :" + graphName, {}, failure);
  return {.ThrownException = failure};
}

Task<FlowNodeResult> SequentialNodeRunner::ExecuteGraph(CancelToken token, Checkpoint checkpoint) {
  // Copied because the graph may be gone by the time a failure is logged.
  const std::string name = graph_->name;
  try {
    IFlowNode* entry = &GetStartNode();
    IFlowNode* resumed = FindCheckpoint(checkpoint);
    // For the checkpoint {a, b, c}, a is found in this graph and its node gets {b, c}. An empty
    // checkpoint gives a null resumed, so begin() + 1 is never reached.
    if (auto* inner = dynamic_cast<IResumable*>(resumed))
      inner->ResumeFromCheckpoint({checkpoint.begin() + 1, checkpoint.end()});
    // An unknown checkpoint has been logged by then, and the run starts from the entry.
    co_return co_await ExecuteUntilOver(resumed ? resumed : entry, token);
  } catch (const std::exception&) {
    co_return Failed(logger_, name, std::current_exception());
  }
}

IFlowNode& SequentialNodeRunner::GetStartNode() const {
  IFlowNode* start = nullptr;
  for (auto& node : graph_->Nodes()) {
    auto* entry = dynamic_cast<EntryNode*>(node.get());
    // The exchange answers the entry found before: null for the first, so only a second one
    // throws.
    if (entry && std::exchange(start, entry))
      throw ZephFlowException(graph_->name, "Multiple start nodes found. Not allowed");
  }
  if (!start) throw ZephFlowException(graph_->name, "No entry nodes found");
  return *start;
}

IFlowNode* SequentialNodeRunner::FindCheckpoint(const Checkpoint& checkpoint) const {
  if (checkpoint.empty()) return nullptr;
  for (auto& node : graph_->Nodes())
    if (auto* step = dynamic_cast<FlowNode*>(node.get()); step && step->Guid() == checkpoint.front()) return step;
  logger_.E("Cannot find checkpoint with guid '" + checkpoint.front() + "' in graph '" + graph_->name + "'");
  return nullptr;
}

Task<FlowNodeResult> SequentialNodeRunner::ExecuteUntilOver(IFlowNode* node, CancelToken token) {
  for (; node; node = NextAfter(*node)) {
    // Taken now, since the node may no longer exist when a cancellation is reported.
    const Class* type = &classOf(*node);
    node->IsExecuting = true;
    if (auto* outer = dynamic_cast<IStaticExtraProcessable*>(node))
      outer->AssignStaticExtraProcessor(staticExtraProcessor_);
    try {
      // Pushed before the processors run, so that a checkpoint taken in Before already names this
      // node, and popped before the next one begins.
      OnGuidStack executing(*node);
      RunExtraProcessors(*node, NodeProcessorState::Before);
      // Only now, so that the checkpoint names no node that is done already.
      if (HasDoneEnoughForAFrame()) co_await nextFrame(token);
      if (!graph_) co_return FlowNodeResult::Cancel(type);
      co_await node->Execute(token);
      // A node that returns normally after the token was cancelled still counts as cancelled and
      // gets no After.
      if (token.isCancelled() || !graph_) co_return FlowNodeResult::Cancel(type);
      RunExtraProcessors(*node, NodeProcessorState::After);
    } catch (...) {
      co_return FlowNodeResult{.NodeType = type, .ThrownException = std::current_exception()};
    }
    if (!graph_) co_return FlowNodeResult::Cancel(type);  // a processor has ended whoever owns the run
    node->IsExecuting = false;
  }
  co_return FlowNodeResult::Success();
}

IFlowNode* SequentialNodeRunner::NextAfter(IFlowNode& node) const {
  try {
    return node.GetNextNode();
  } catch (const std::exception&) {
    // The cause stays nested, so WasInterrupted() can still find a cancellation in it. This is
    // thrown outside the loop's try block and reaches the handler in ExecuteGraph(), which logs
    // it.
    std::throw_with_nested(
        ZephFlowException(graph_->name, "Failed to get the next node after '" + std::string(classOf(node).name) + "'"));
  }
}

bool SequentialNodeRunner::HasDoneEnoughForAFrame() const {
  Blackboard& run = graph_->Blackboard();
  const long frame = Loop::current().clock().frame();
  // The count restarts with each new frame. It lives on the blackboard, so graphs that share one
  // share the allowance too.
  if (std::exchange(run.busyFrame, frame) != frame) run.workDone = 0;
  run.workDone += staticExtraProcessor_ ? workOfARecordedNode : 1;
  // Plain nodes pass the limit at the 1001st in a frame, recorded ones at the 21st, as 21 times 50
  // is 1050.
  return run.workDone > workOfAFrame;
}

void SequentialNodeRunner::RunExtraProcessors(IFlowNode& node, NodeProcessorState state) const {
  try {
    if (extraProcessor_) extraProcessor_(node, state);
    // The first processor may have ended the run's owner, and the graph with it.
    if (staticExtraProcessor_ && graph_) staticExtraProcessor_(node, state);
  } catch (const std::exception&) {
    const std::string phase = state == NodeProcessorState::Before ? "before" : "after";
    // A processor's exception is logged and the run goes on, though one from extraProcessor_ skips
    // the static one for this call.
    logger_.E("An exception occured while executing an extra processor " + phase + " node", {},
              std::current_exception());
  }
}

}  // namespace ladle::zeph::inline flow
