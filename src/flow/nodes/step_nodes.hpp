#pragma once
#include "flow/graphs/node.hpp"

/// The steps that those who look ahead in a graph must tell from others.
namespace ladle::zeph::flow_nodes {

/// Does nothing: a place to jump to.
class FillerNode final : public ActionNode {
  void Act() override {}
  DESCRIBED(FillerNode);
};

class IfNode final : public IFlowNode {
 public:
  IFlowNode* GetNextNode() override { return (condition_() ? True_ : False_).Node(); }

 private:
  DESCRIBED(IfNode);
  In<bool> condition_;
  Exec True_, False_;
};

}  // namespace ladle::zeph::flow_nodes
