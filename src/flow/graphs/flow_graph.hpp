#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "flow/graphs/node.hpp"

namespace ladle::zeph::inline flow {

/// An input or output that a graph declares.
struct FlowGraphField {
  std::string name;
  std::string value;                           // for an input that nobody gives
  std::string selectedType = "System.String";  // or System.Boolean, System.Int32, System.Single

  /// `value` as that type; no value for any other type. Throws std::invalid_argument when it is no such text.
  ladle::Value Value() const;
  DESCRIBED(FlowGraphField);
};

/// The nodes that a GraphBuilder has made of a FlowGraphAsset, with its own copy of every sub-graph.
class FlowGraph final : public Lifetime {
 public:
  explicit FlowGraph(std::string name) : name(std::move(name)) {}

  std::string name;
  std::vector<FlowGraphField> inputFields, outputFields;

  const std::vector<Owned<BaseNode>>& Nodes() const { return nodes_; }
  const std::vector<Owned<FlowGraph>>& SubGraphs() const { return subGraphs_; }
  /// What is wrong with its entries and exits.
  std::optional<std::string> ValidateGraph() const;

  /// Forgets the inputs and outputs of the run before, also in its sub-graphs.
  void BeginRun(const std::shared_ptr<zeph::Blackboard>& blackboard);
  /// Throws std::logic_error before its first run.
  zeph::Blackboard& Blackboard() const;
  /// A text of the nodes' own that is stored with a run's checkpoint, and is there again when it resumes.
  std::string CheckpointContext() const;
  void SetCheckpointContext(std::string context);

  void SetInputValue(const std::string& key, Value value) { inputValues_[key] = std::move(value); }
  void SetOutputValue(const std::string& key, Value value) { outputValues_[key] = std::move(value); }
  void ClearInputValues() { inputValues_.clear(); }
  void ClearOutputValues() { outputValues_.clear(); }
  /// What was given, else the field's default, else no value.
  Value GetInputValue(std::string_view key) const;
  /// The value that its OutputNode has captured, else the one that flows into the node now. Throws without such a node.
  Value GetOutputValue(std::string_view key) const;

 private:
  friend class GraphBuilder;
  std::vector<Owned<FlowGraph>> subGraphs_;
  std::vector<Owned<BaseNode>> nodes_;
  std::shared_ptr<zeph::Blackboard> blackboard_;
  std::map<std::string, Value, std::less<>> inputValues_, outputValues_;
};

/// Has an output for each of the graph's inputs. Data says {"input": "name"} for a link to one.
class InputNode final : public BaseNode {
 public:
  Value GetValue(std::string_view port) override { return FlowGraph().GetInputValue(port); }
  std::vector<std::string> Outputs() const override;

 private:
  DESCRIBED(InputNode);
};

/// Captures the graph's outputs when a run comes through; its "inputs" say by name what they are.
class OutputNode final : public ActionNode {
 public:
  Value GetValue(std::string_view port) override { return FlowGraph().GetOutputValue(port); }
  std::vector<std::string> Outputs() const override;
  void Init(GraphBuilder& builder) override;
  Value Flowing(std::string_view name) const;

 private:
  DESCRIBED(OutputNode);
  void Act() override;
  std::map<std::string, In<Value>> inputs_;
};

std::vector<std::string> NamesOf(const std::vector<FlowGraphField>& fields);

/// Something is wrong with a graph. Its cause, if it has one, is nested in it.
class ZephFlowException : public std::runtime_error {
 public:
  ZephFlowException(const std::string& graphName, const std::string& error)
      : std::runtime_error("<b>The FlowGraph '" + graphName + "' has encountered an issue:</b> " + error) {}
};

}  // namespace ladle::zeph::inline flow
