#include "flow/graphs/flow_graph.hpp"

#include <algorithm>
#include <filesystem>

#include "flow/graphs/flow_graph_asset.hpp"
#include "flow/variables/blackboard.hpp"
#include "kernel/class.hpp"
#include "kernel/contains.hpp"
#include "kernel/json.hpp"

namespace ladle::zeph::inline flow {

FIELDS(FlowGraphField, name, value, selectedType)
FIELDS_OF(InputNode, BaseNode)
FIELDS_OF(OutputNode, FlowNode, inputs_)

void FlowGraphAsset::toNode(JsonNode& node) const {
  node = written_ ? *written_ : JsonNode();
}

void FlowGraphAsset::fromNode(const JsonNode& node) {
  *this = {};
  if (node.isNull()) return;
  if (node.kind() != JsonNode::Kind::Object) throw std::invalid_argument("a graph is an object with \"steps\"");
  written_ = std::make_shared<const JsonNode>(node);
  const std::string place = node.place();
  name_ = node["name"].text(std::filesystem::path(place.substr(0, place.rfind(':'))).stem().string());
}

Value FlowGraphField::Value() const {
  const Class* type = findClass(selectedType);
  if (!type) throw std::invalid_argument(selectedType + " is invalid.");
  const std::type_info& kind = *type->type;
  if (kind == typeid(std::string)) return value;
  if (kind != typeid(bool) && kind != typeid(int) && kind != typeid(float)) return {};
  return value.empty() ? ladle::Value() : ladle::Value::fromText(*type->description, value);
}

std::vector<std::string> NamesOf(const std::vector<FlowGraphField>& fields) {
  std::vector<std::string> names;
  for (const FlowGraphField& field : fields) names.push_back(field.name);
  return names;
}

std::optional<std::string> FlowGraph::ValidateGraph() const {
  auto count = [this](const std::type_info& type) {
    return std::ranges::count_if(nodes_, [&](const Owned<BaseNode>& node) { return classOf(*node).type == &type; });
  };
  if (count(typeid(EntryNode)) == 0) return "No entry nodes found!";
  if (count(typeid(EntryNode)) > 1) return "Cannot have more than one entry node";
  if (count(typeid(ExitNode)) == 0) return "Must have at least one exit node.";
  return {};
}

void FlowGraph::BeginRun(const std::shared_ptr<zeph::Blackboard>& blackboard) {
  blackboard_ = blackboard;
  ClearInputValues();
  ClearOutputValues();
  for (auto& subGraph : subGraphs_) subGraph->BeginRun(blackboard);
}

Blackboard& FlowGraph::Blackboard() const {
  if (!blackboard_) throw std::logic_error("The graph '" + name + "' serves no run");
  return *blackboard_;
}

std::string FlowGraph::CheckpointContext() const {
  return Blackboard().Find(zeph::Blackboard::CheckpointContext).text();
}

void FlowGraph::SetCheckpointContext(std::string context) {
  Blackboard().SetValue(zeph::Blackboard::CheckpointContext, std::move(context));
}

Value FlowGraph::GetInputValue(std::string_view key) const {
  if (auto given = inputValues_.find(key); given != inputValues_.end()) return given->second;
  auto field = std::ranges::find(inputFields, key, &FlowGraphField::name);
  return field == inputFields.end() ? Value() : field->Value();
}

Value FlowGraph::GetOutputValue(std::string_view key) const {
  if (auto captured = outputValues_.find(key); captured != outputValues_.end()) return captured->second;
  for (auto& node : nodes_)
    if (auto* output = dynamic_cast<OutputNode*>(node.get())) return output->Flowing(key);
  throw std::runtime_error("No output nodes found in graph");
}

std::vector<std::string> InputNode::Outputs() const {
  return NamesOf(FlowGraph().inputFields);
}

std::vector<std::string> OutputNode::Outputs() const {
  return NamesOf(FlowGraph().outputFields);
}

void OutputNode::Init(GraphBuilder&) {
  for (auto& [name, port] : inputs_)
    if (!contains(Outputs(), name)) throw std::invalid_argument("the graph has no output \"" + name + '"');
}

Value OutputNode::Flowing(std::string_view name) const {
  auto port = inputs_.find(std::string(name));
  return port == inputs_.end() ? Value() : port->second();
}

void OutputNode::Act() {
  FlowGraph().ClearOutputValues();
  for (const std::string& name : Outputs()) FlowGraph().SetOutputValue(name, Flowing(name));
}

}  // namespace ladle::zeph::inline flow
