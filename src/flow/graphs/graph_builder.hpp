#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "flow/graphs/flow_graph.hpp"
#include "kernel/json.hpp"

namespace ladle::zeph::inline flow {

/// Makes the nodes of a written graph and links them. It goes on after a fault, so that all are told at once.
class GraphBuilder {
 public:
  struct Built {
    Owned<FlowGraph> graph;
    JsonProblems problems;  // each with file and line; a graph that has any must not run
    /// The graph's own nodes, each with where it is written; good for as long as the asset is held.
    std::vector<std::pair<BaseNode*, const JsonNode*>> written;
  };
  /// Sub-graphs come from the content; without any, a graph can have none.
  static Built Build(const FlowGraphAsset& asset, Content* content);

  /// For Init(): the graph in that file, which then belongs to the one being built. Throws when it cannot be had.
  FlowGraph& AddSubGraph(const std::string& address);

 private:
  /// Where a row of steps leads in the end.
  struct RowEnd {
    IFlowNode* next = nullptr;
    bool isOfBody = false;
  };
  struct Jump {
    Exec* port;
    const JsonNode* target;
  };

  GraphBuilder(const FlowGraphAsset& asset, Content* content, const GraphBuilder* outer, std::string address);
  void ReadGraph(const JsonNode& written);
  void ReadSteps(const JsonNode& written);
  /// Answers where the row begins.
  IFlowNode* ReadRow(const JsonNode& row, RowEnd end);
  BaseNode* ReadNode(const JsonNode& written);
  BaseNode& Add(Owned<BaseNode> node);
  void Lead(BaseNode& node, RowEnd end);
  void LinkInput(InputPort& port);
  void LinkJump(const Jump& jump);
  BaseNode* Named(const std::string& guid, const JsonNode& where);
  void Report(const JsonNode& where, const std::string& problem);

  Content* content_;
  const GraphBuilder* outer_;
  std::string address_;  // of a sub-graph
  Built built_;
  std::map<std::string, BaseNode*> byGuid_;
  std::vector<InputPort*> inputs_;
  std::vector<Jump> jumps_;
  BaseNode* inputNode_ = nullptr;
};

}  // namespace ladle::zeph::inline flow
