/*
 * Prepares a graph for a run and hands it to a SequentialNodeRunner. Run() borrows a graph
 * instance, binds it to the blackboard and the input values, and registers the blackboard for
 * other graphs if this is the first run on it. Execute() wraps this so that a failed preparation
 * also comes back as a result.
 */
#include "flow/graphs/graph_runner.hpp"

#include <cstdio>
#include <optional>

#include "flow/graphs/flow_graph.hpp"
#include "flow/graphs/flow_graph_injector.hpp"
#include "flow/graphs/sequential_node_runner.hpp"
#include "flow/variables/data_store.hpp"
#include "foundation/logging/logger.hpp"

namespace ladle::zeph::inline flow {
namespace {

/// The name with a GUID that no other run of this program has.
std::string MadeUnique(const std::string& name) {
  static unsigned long long count = 0;
  char guid[48];
  // The first call for "Intro" gives "Intro: 00000000-0000-4000-8000-000000000001". Even a count
  // of 16 hex digits makes 40 characters, which fit the buffer.
  std::snprintf(guid, sizeof guid, "00000000-0000-4000-8000-%012llx", ++count);
  return name + ": " + guid;
}

/// Lets other graphs find a run's blackboard for as long as the run lasts.
class RegisteredBlackboard {
 public:
  RegisteredBlackboard(DataStoreAccessor& stores, Blackboard& blackboard, const std::string& name)
      : stores_(stores),
        store_(blackboard,
               stores.IsDataStoreRegistered(BlackboardSOVariableDataStore::GetScope(name)) ? MadeUnique(name) : name) {
    stores.RegisterDataStore(store_);
  }
  ~RegisteredBlackboard() {
    // The accessor may be gone before the run ends, hence the check.
    if (stores_) stores_->UnregisterDataStore(store_);
  }
  RegisteredBlackboard(const RegisteredBlackboard&) = delete;

 private:
  Ref<DataStoreAccessor> stores_;
  BlackboardSOVariableDataStore store_;
};

void Append(ExtraProcessor& all, ExtraProcessor another) {
  if (!another) return;
  if (!all) {
    all = std::move(another);
    return;
  }
  // Processors run in the order they were added. If one throws, those after it miss this node.
  all = [before = std::move(all), another = std::move(another)](IFlowNode& node, NodeProcessorState state) {
    before(node, state);
    another(node, state);
  };
}

}  // namespace

GraphRunner::GraphRunner(FlowGraphAsset graph, std::shared_ptr<Blackboard> blackboard, FlowGraphInjector& injector,
                         IZephLogger& logger, DataStoreAccessor& dataStores)
    : graph_(std::move(graph)),
      blackboard_(blackboard ? std::move(blackboard) : std::make_shared<Blackboard>()),
      injector_(injector),
      logger_(logger),
      dataStores_(dataStores) {
  // A blackboard shared with an outer run keeps the value that run has set.
  if (!blackboard_->HasKey(Blackboard::InWhileLoop)) blackboard_->SetValue(Blackboard::InWhileLoop, false);
}

void GraphRunner::AssignExtraProcessor(ExtraProcessor extraProcessor) {
  Append(extraProcessor_, std::move(extraProcessor));
}

void GraphRunner::AssignStaticExtraProcessor(ExtraProcessor staticExtraProcessor) {
  Append(staticExtraProcessor_, std::move(staticExtraProcessor));
}

Task<FlowNodeResult> GraphRunner::Execute(CancelToken token, Checkpoint checkpoint) {
  try {
    // The co_await must stand inside the try, or exceptions from Run() would pass this handler by.
    co_return co_await Run(std::move(token), std::move(checkpoint));
  } catch (const std::exception&) {
    co_return SequentialNodeRunner::Failed(logger_, graph_.Name(), std::current_exception());
  }
}

Task<FlowNodeResult> GraphRunner::Run(CancelToken token, Checkpoint checkpoint) {
  FlowGraphInjector::Loan loan(injector_, graph_);
  FlowGraph& graph = loan.Graph();
  if (loan.IsCopy()) {
    logger_.D("Original graph or a subgraph is executing, creating a new one for parallel execution");
    // The name becomes TopGraph and the data store's scope below, so a copy needs its own before
    // that.
    graph.name = MadeUnique(graph.name);
  }
  graph.BeginRun(blackboard_);
  for (auto& [key, value] : inputValues_) graph.SetInputValue(key, value);

  std::optional<RegisteredBlackboard> registered;
  // A run that shares its blackboard with an earlier one, as a sub-graph may, finds TopGraph set
  // and leaves name, counter and registration alone.
  if (!blackboard_->HasKey(Blackboard::TopGraph)) {
    blackboard_->SetValue(Blackboard::TopGraph, graph.name);
    blackboard_->SetValue(Blackboard::NodeID, 0);
    registered.emplace(dataStores_, *blackboard_, graph.name);
  }

  auto nodes = makeOwned<SequentialNodeRunner>(graph, logger_, extraProcessor_, staticExtraProcessor_);
  FlowNodeResult result = co_await nodes->ExecuteGraph(std::move(token), std::move(checkpoint));
  // A run that stopped midway leaves IsExecuting set on its last node, so only a successful one
  // keeps its graph for reuse.
  if (result.IsSuccess) loan.KeepForNextRun();
  co_return result;
}

}  // namespace ladle::zeph::inline flow
