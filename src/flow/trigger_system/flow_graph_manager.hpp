#pragma once
#include <memory>

#include "flow/graphs/graph_runner.hpp"
#include "flow/trigger_system/flow_graph_data.hpp"
#include "services/forward.hpp"

namespace ladle::zeph::inline flow {

/// Runs what the FlowGraphLoader has brought: at once, or through the graph's queue.
class FlowGraphManager final : public Lifetime {
 public:
  INJECTED(FlowGraphManager,
           (IZephLogger & logger, GraphRunner::Factory runners, FlowGraphQueueContext& queues, CrashReporter* crashes))
      : logger_(logger), runners_(runners), queues_(queues), crashes_(crashes) {}

  /// A failure of the graph is logged, and is in the result; without data that is a cancelled one. Ends cancelled when
  /// the token is so already.
  Task<FlowNodeResult> ExecuteFlowGraph(CancelToken token, std::shared_ptr<const FlowGraphData> data,
                                        FlowGraphStart start = {}, ExtraProcessor extraProcessor = {},
                                        ExtraProcessor staticExtraProcessor = {});
  /// Ends when the run has had its turn and has ended.
  Task<> EnqueueFlowGraph(CancelToken token, std::shared_ptr<const FlowGraphData> data, FlowGraphStart start);

 private:
  void LogMissingGraph();

  IZephLogger& logger_;
  GraphRunner::Factory runners_;
  FlowGraphQueueContext& queues_;
  CrashReporter* crashes_;
  bool hasLoggedMissingGraph_ = false;
};

}  // namespace ladle::zeph::inline flow
