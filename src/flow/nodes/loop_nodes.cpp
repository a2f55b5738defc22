#include <stdexcept>

#include "flow/graphs/flow_graph.hpp"
#include "flow/graphs/sequential_node_runner.hpp"
#include "flow/variables/blackboard.hpp"

namespace ladle::zeph::flow_nodes {

/// Runs a body round after round. One that fails or is cancelled ends the loop and the run. A stored run resumes at the
/// loop's beginning.
class LoopNode : public FlowNode {
 public:
  IFlowNode* GetNextNode() override { return exit_.RequiredNode(); }

 protected:
  /// For as long as `beginRound` says that there is another.
  Task<> Repeat(const Body* body, std::function<bool()> beginRound, CancelToken token) {
    Ref<IFlowNode> first = body->Node();
    if (!first) throw std::logic_error("The loop has no body");
    auto nodes = makeOwned<SequentialNodeRunner>(FlowGraph(), *logger_);
    const Value outerLoop = Blackboard().Find(zeph::Blackboard::ActiveWhileLoop);
    Announce(first);
    while (beginRound()) {
      FlowNodeResult round = co_await nodes->ExecuteUntilOver(&*first, token);
      if (round.ThrownException) std::rethrow_exception(round.ThrownException);
      if (round.IsCancelled) break;
    }
    Announce(outerLoop);
  }

 private:
  void Announce(Value body) {
    Blackboard().SetValue(zeph::Blackboard::InWhileLoop, !body.isNull());
    Blackboard().SetValue(zeph::Blackboard::ActiveWhileLoop, std::move(body));
  }
  IZephLogger* logger_ = nullptr;
  WANTS(LoopNode, logger_);
};

class WhileNode final : public LoopNode {
  Task<> Execute(CancelToken token) override {
    return Repeat(&whileAction_, [this] { return condition_(); }, token);
  }
  In<bool> condition_;
  Body whileAction_;
  DESCRIBED(WhileNode);
};
FIELDS_OF(WhileNode, FlowNode, condition_, whileAction_)

/// Its body takes the current text from "item".
class ForEachNode final : public LoopNode {
  Task<> Execute(CancelToken token) override {
    auto takeNext = [this, list = list_(), next = std::size_t(0)]() mutable {
      currentItem_ = next < list.size() ? Value(list[next++]) : Value();
      return !currentItem_.isNull();
    };
    return Repeat(&forEachAction_, std::move(takeNext), token);
  }
  Value GetValue(std::string_view) override { return currentItem_; }
  In<std::vector<std::string>> list_;
  Body forEachAction_;
  Out item_;
  Value currentItem_;
  DESCRIBED(ForEachNode);
};
FIELDS_OF(ForEachNode, FlowNode, list_, forEachAction_, item_)

}  // namespace ladle::zeph::flow_nodes
