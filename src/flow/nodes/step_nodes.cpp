/*
 * Registers the filler and branch steps, and adds one step that prints and one that waits.
 */
#include "flow/nodes/step_nodes.hpp"

#include "kernel/console.hpp"
#include "kernel/waits.hpp"

namespace ladle::zeph::flow_nodes {

FIELDS_OF(FillerNode, FlowNode)
FIELDS_OF(IfNode, BaseNode, condition_, True_, False_)

/// To the engine's console.
class PrintNode final : public ActionNode {
  void Act() override { console::info(message_()); }
  In<std::string> message_;
  DESCRIBED(PrintNode);
};
FIELDS_OF(PrintNode, FlowNode, message_)

/// In real time.
class WaitNode final : public FlowNode {
  // Overrides Execute, as it takes time: the step ends when the wait does, and the token lets the
  // wait be cancelled.
  Task<> Execute(CancelToken token) override { co_await seconds(seconds_(), TimeKind::Real, token); }
  In<float> seconds_;
  DESCRIBED(WaitNode);
};
FIELDS_OF(WaitNode, FlowNode, seconds_)

}  // namespace ladle::zeph::flow_nodes
