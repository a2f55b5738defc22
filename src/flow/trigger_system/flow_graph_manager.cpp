/*
 * Runs a loaded graph in one of two ways. ExecuteFlowGraph builds a blackboard and a runner, hands
 * over inputs and processors, and awaits the result. EnqueueFlowGraph passes the graph's
 * identifier to its queue, which loads the graph when its turn comes and calls ExecuteFlowGraph
 * here.
 */
#include "flow/trigger_system/flow_graph_manager.hpp"

#include "flow/trigger_system/flow_graph_queue_context.hpp"
#include "flow/triggers/event_trigger.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/scenes/string_extensions.hpp"
#include "kernel/console.hpp"
#include "services/crashes/crash_reports.hpp"

namespace ladle::zeph::inline flow {
namespace {

std::vector<std::pair<std::string, Value>> InputsOf(const FlowGraphStart& start) {
  const auto fields = EventTrigger::GetEventParams(start.eventData, start.eventFields);
  // Appends to a copy, since growing the vector that the loop reads would invalidate its
  // iterators. A field CurrentLevel ends up in the list twice, the second time as "Current Level",
  // with the same value.
  auto inputs = fields;
  for (auto& [name, value] : fields) inputs.emplace_back(StringExtensions::ToNiceVariableName(name), value);
  return inputs;
}

}  // namespace

Task<FlowNodeResult> FlowGraphManager::ExecuteFlowGraph(CancelToken token, std::shared_ptr<const FlowGraphData> data,
                                                        FlowGraphStart start, ExtraProcessor extraProcessor,
                                                        ExtraProcessor staticExtraProcessor) {
  if (!data) co_return FlowNodeResult::Cancel();
  if (!data->flowGraph) LogMissingGraph();
  token.throwIfCancelled();

  auto blackboard = std::make_shared<Blackboard>();
  blackboard->SetValue(Blackboard::CheckpointContext, start.checkpointContext);
  Owned<GraphRunner> runner = runners_(data->flowGraph, std::move(blackboard));
  runner->SetInputValues(InputsOf(start));
  runner->AssignExtraProcessor(std::move(extraProcessor));
  runner->AssignStaticExtraProcessor(std::move(staticExtraProcessor));

  FlowNodeResult result = co_await runner->Execute(token, std::move(start.checkpoint));
  // The runner's failure arrives in the result rather than as a throw. An interrupted or cancelled
  // run is only a warning; the caller gets the result either way.
  if (!result.ThrownException) co_return result;
  if (token.isCancelled() || result.WasInterrupted())
    console::warn("Graph cancelled: " + data->flowGraph.Name());
  else
    console::error("The graph " + data->flowGraph.Name() + " has failed: " + console::describe(result.ThrownException));
  co_return result;
}

Task<> FlowGraphManager::EnqueueFlowGraph(CancelToken token, std::shared_ptr<const FlowGraphData> data,
                                          FlowGraphStart start) {
  // The data must not be null here, unlike in ExecuteFlowGraph.
  FlowGraphQueue& queue = queues_.GetOrCreateFlowGraphQueue(data->queueIdentifier);
  co_await queue.EnqueueFlowGraph(data->identifier, std::move(start), token);
}

void FlowGraphManager::LogMissingGraph() {
  // Logged once in the life of this manager, however many runs lack their graph.
  if (std::exchange(hasLoggedMissingGraph_, true)) return;
  const char* text = "FlowGraphManager: Field Is Null. Field: flowGraphData.flowGraph, Method: ExecuteFlowGraph";
  logger_.E(text);
  if (crashes_) crashes_->log(text);
}

}  // namespace ladle::zeph::inline flow
