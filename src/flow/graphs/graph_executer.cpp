/*
 * Ties a graph's run to the life of a component. Injection makes the runner for graph_, started()
 * launches the run without waiting for it, and destroyed() cancels the token that the run was
 * given. How it ended is only logged.
 */
#include "engine/scene/component.hpp"
#include "flow/graphs/graph_runner.hpp"
#include "foundation/logging/logger.hpp"

namespace ladle::zeph::inline flow {

/// Runs its "graph" when it starts, and no longer than it lives.
class GraphExecuter final : public Component {
 public:
  INJECT(GraphExecuter, (GraphRunner::Factory runners, IZephLogger& logger)) {
    runner_ = runners(graph_, nullptr);
    logger_ = &logger;
  }

 private:
  DESCRIBED(GraphExecuter);
  void started() override { RunGraph().forget(); }
  void destroyed() override { end_.cancel(); }

  Task<> RunGraph() {
    // Execute() puts failures into the result, so the branches below need no try block around
    // them.
    FlowNodeResult result = co_await runner_->Execute(end_.token());
    if (result.IsSuccess)
      logger_->I("Graph '" + graph_.Name() + "' ran successfully");
    else if (result.IsCancelled)
      logger_->W("Graph '" + graph_.Name() + "' was cancelled");
    else
      logger_->I("An error occured while executing graph '" + graph_.Name() + "'", {}, result.ThrownException);
  }

  FlowGraphAsset graph_;
  Owned<GraphRunner> runner_;
  IZephLogger* logger_ = nullptr;
  CancelSource end_;
};

FIELDS(GraphExecuter, graph_)

}  // namespace ladle::zeph::inline flow
