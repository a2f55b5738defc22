#pragma once
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "flow/graphs/flow_graph_asset.hpp"
#include "flow/graphs/flow_node_result.hpp"
#include "flow/variables/blackboard.hpp"
#include "foundation/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline flow {

class FlowGraphInjector;

/// Runs a graph from its entry to its end. The run ends with its runner.
///
///   Owned<GraphRunner> runner = runners_(tutorial.graph, blackboard);      // a GraphRunner::Factory
///   FlowNodeResult result = co_await runner->Execute(token);
///
/// A graph that is running already runs once more as a copy, named "<graph>: <GUID>".
class GraphRunner final : public Lifetime {
 public:
  using Factory = ladle::Factory<GraphRunner, FlowGraphAsset, std::shared_ptr<Blackboard>>;

  /// Without a blackboard it makes its own.
  INJECTED(GraphRunner, (FlowGraphAsset graph, std::shared_ptr<Blackboard> blackboard, FlowGraphInjector& injector,
                         IZephLogger& logger, DataStoreAccessor& dataStores));

  /// Adds one that sees the graph's own nodes.
  void AssignExtraProcessor(ExtraProcessor extraProcessor);
  /// Adds one that sees those of its sub-graphs too.
  void AssignStaticExtraProcessor(ExtraProcessor staticExtraProcessor);
  void SetInputValues(std::vector<std::pair<std::string, Value>> values) { inputValues_ = std::move(values); }

  /// Throws nothing: a failure is in the result. The checkpoint's node is executed again from its beginning.
  Task<FlowNodeResult> Execute(CancelToken token, Checkpoint checkpoint = {});

 private:
  Task<FlowNodeResult> Run(CancelToken token, Checkpoint checkpoint);

  FlowGraphAsset graph_;
  std::shared_ptr<Blackboard> blackboard_;
  FlowGraphInjector& injector_;
  IZephLogger& logger_;
  DataStoreAccessor& dataStores_;
  ExtraProcessor extraProcessor_, staticExtraProcessor_;
  std::vector<std::pair<std::string, Value>> inputValues_;
};

}  // namespace ladle::zeph::inline flow
