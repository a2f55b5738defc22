/*
 * Gives node classes their defaults: no value, no work, nothing to initialise, and outputs read
 * from the described fields. ActionNode wraps its immediate Act() in a task.
 */
#include "flow/graphs/node.hpp"

#include "flow/graphs/flow_graph.hpp"
#include "kernel/class.hpp"

namespace ladle::zeph::inline flow {

FIELDS(BaseNode, node_, guid_)
FIELDS_OF(FlowNode, BaseNode, exit_)
FIELDS_OF(EntryNode, BaseNode, exit_)
FIELDS_OF(ExitNode, BaseNode)

namespace {

void ListOutputs(const Description& type, std::vector<std::string>& names) {
  // Inherited outputs come first. A link without a port takes the first name, so a new Out in a
  // base class changes what such links mean.
  if (type.base) ListOutputs(type.base(), names);
  for (const Field& field : type.fields)
    if (*field.type().type == typeid(Out)) names.emplace_back(field.name);
}

}  // namespace

FlowGraph& BaseNode::FlowGraph() const {
  return static_cast<zeph::FlowGraph&>(*graph_);
}

Blackboard& BaseNode::Blackboard() const {
  return FlowGraph().Blackboard();
}

Value BaseNode::GetValue(std::string_view) {
  return {};
}

std::vector<std::string> BaseNode::Outputs() const {
  std::vector<std::string> names;
  ListOutputs(*classOf(*this).description, names);
  return names;
}

void BaseNode::Init(GraphBuilder&) {}

Task<> IFlowNode::Execute(CancelToken) {
  co_return;
}

Task<> ActionNode::Execute(CancelToken) {
  Act();
  co_return;
}

}  // namespace ladle::zeph::inline flow
