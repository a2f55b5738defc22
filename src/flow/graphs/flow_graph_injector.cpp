#include "flow/graphs/flow_graph_injector.hpp"

#include "flow/graphs/flow_graph_asset.hpp"
#include "flow/graphs/graph_builder.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/text.hpp"

namespace ladle::zeph::inline flow {

FlowGraphInjector::FlowGraphInjector(Container& container, Content* content)
    : container_(container), content_(content) {}
FlowGraphInjector::~FlowGraphInjector() = default;

void FlowGraphInjector::Dispose() {
  auto ending = std::exchange(kept_, {});
}

void FlowGraphInjector::InjectGraph(FlowGraph& graph) {
  for (auto& node : graph.Nodes()) container_.inject(*node);
  for (auto& subGraph : graph.SubGraphs()) InjectGraph(*subGraph);
}

Owned<FlowGraph> FlowGraphInjector::Make(const FlowGraphAsset& asset) {
  GraphBuilder::Built built = GraphBuilder::Build(asset, content_);
  if (!built.problems.empty()) throw ZephFlowException(asset.Name(), join(built.problems, "\n"));
  InjectGraph(*built.graph);
  return std::move(built.graph);
}

FlowGraphInjector::Loan::Loan(FlowGraphInjector& injector, const FlowGraphAsset& asset) : key_(asset.Written()) {
  auto kept = injector.kept_.find(key_);
  const bool isLent = kept != injector.kept_.end() && !kept->second;
  graph_ = kept != injector.kept_.end() && !isLent ? std::move(kept->second) : injector.Make(asset);
  if (isLent) return;
  injector.kept_.try_emplace(key_);
  lender_ = injector;
}

FlowGraphInjector::Loan::~Loan() {
  if (!lender_) return;
  auto place = lender_->kept_.find(key_);
  if (place == lender_->kept_.end()) return;
  if (isSound_)
    place->second = std::move(graph_);
  else
    lender_->kept_.erase(place);
}

}  // namespace ladle::zeph::inline flow
