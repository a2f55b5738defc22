#include <map>
#include <stdexcept>
#include <string>

#include "flow/graphs/graph_builder.hpp"
#include "flow/graphs/node.hpp"
#include "flow/graphs/sequential_node_runner.hpp"
#include "kernel/contains.hpp"

namespace ladle::zeph::inline flow {

/// The graph of another file as one step, on the same blackboard. Its outputs are the node's; read before it has run,
/// or in a graph without steps, they are worked out on the spot.
///
///   {"node": "SubGraphNode", "subgraph": "graphs/parts/greet.json", "inputs": {"times": 2}}
class SubGraphNode final : public FlowNode, public IResumable, public IStaticExtraProcessable {
 public:
  void Init(GraphBuilder& builder) override;
  std::vector<std::string> Outputs() const override;
  Value GetValue(std::string_view port) override;
  /// Throws SubGraphErrorException unless the sub-graph comes to its end.
  Task<> Execute(CancelToken token) override;

  void ResumeFromCheckpoint(Checkpoint checkpoint) override { checkpoint_ = std::move(checkpoint); }
  void AssignStaticExtraProcessor(ExtraProcessor processor) override { staticExtraProcessor_ = std::move(processor); }

 private:
  DESCRIBED(SubGraphNode);
  void SetInputValues();

  std::string subgraph_;
  std::map<std::string, In<Value>> inputs_;  // those that are left out have their defaults
  Ref<zeph::FlowGraph> inner_;
  IZephLogger* logger_ = nullptr;
  Checkpoint checkpoint_;
  ExtraProcessor staticExtraProcessor_;
  WANTS(SubGraphNode, logger_);
};

/// The sub-graph's failure is nested in it; one that was cancelled between two nodes has none.
class SubGraphErrorException : public std::runtime_error {
 public:
  explicit SubGraphErrorException(const std::string& name)
      : std::runtime_error("SubGraph " + name + " encountered an exception") {}
};

FIELDS_OF(SubGraphNode, FlowNode, subgraph_, inputs_)

void SubGraphNode::Init(GraphBuilder& builder) {
  inner_ = builder.AddSubGraph(subgraph_);
  for (auto& [name, port] : inputs_)
    if (!contains(NamesOf(inner_->inputFields), name))
      throw std::invalid_argument("the graph \"" + subgraph_ + "\" has no input \"" + name + '"');
}

std::vector<std::string> SubGraphNode::Outputs() const {
  return inner_ ? NamesOf(inner_->outputFields) : std::vector<std::string>();
}

void SubGraphNode::SetInputValues() {
  for (auto& [name, port] : inputs_) inner_->SetInputValue(name, port());
}

Value SubGraphNode::GetValue(std::string_view port) {
  SetInputValues();
  return inner_->GetOutputValue(port);
}

Task<> SubGraphNode::Execute(CancelToken token) {
  const std::string name = inner_->name;
  inner_->ClearInputValues();
  inner_->ClearOutputValues();
  SetInputValues();
  auto nodes = makeOwned<SequentialNodeRunner>(*inner_, *logger_, nullptr, std::exchange(staticExtraProcessor_, {}));
  FlowNodeResult result = co_await nodes->ExecuteGraph(token, std::exchange(checkpoint_, {}));
  if (result.IsSuccess) co_return;
  if (!result.ThrownException) throw SubGraphErrorException(name);
  try {
    std::rethrow_exception(result.ThrownException);
  } catch (...) {
    std::throw_with_nested(SubGraphErrorException(name));
  }
}

}  // namespace ladle::zeph::inline flow
