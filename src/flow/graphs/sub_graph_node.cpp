#include "flow/graphs/sub_graph_node.hpp"

#include "flow/graphs/graph_builder.hpp"
#include "kernel/contains.hpp"

namespace ladle::zeph::inline flow {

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
