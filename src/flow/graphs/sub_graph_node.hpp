#pragma once
#include <map>
#include <stdexcept>
#include <string>

#include "flow/graphs/node.hpp"
#include "flow/graphs/sequential_node_runner.hpp"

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

}  // namespace ladle::zeph::inline flow
