/*
 * Gives tutorial nodes access to the running tutorial and wraps the work of each step. Execute
 * blocks the screen if asked, reports to analytics, awaits ExecuteTutorialNode and lifts the block
 * again. The tutorial and the step number are shared through the blackboard, which TutorialManager
 * fills before the graph runs. A step can also look ahead along the graph to learn whether a
 * background or dialogue node comes next.
 */
#include "game/tutorials/framework/tutorial_node.hpp"

#include <set>

#include "flow/nodes/step_nodes.hpp"
#include "flow/variables/blackboard.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/tracking/ui_tracker.hpp"
#include "game/tutorials/framework/blockers.hpp"
#include "game/tutorials/framework/tutorial_data.hpp"
#include "game/tutorials/framework/tutorial_services.hpp"
#include "game/world_core/taps/world_click_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"

namespace ladle::world::inline tutorials {
namespace {

using Running = std::shared_ptr<const TutorialData>;

Running RunningAt(const zeph::BaseNode& node) {
  Value data = node.Blackboard().Find(TutorialDataKey);
  const TutorialData* tutorial = data.find<TutorialData>();
  // The result owns a Value but points at the tutorial within, so callers need not know about the
  // Value. It is null when the blackboard has no tutorial.
  return tutorial ? Running(std::make_shared<Value>(data), tutorial) : nullptr;
}

std::string IdentifierOf(const Running& tutorial) {
  return tutorial ? tutorial->identifier : "";
}

}  // namespace

FIELDS_OF(TutorialFlowNode, FlowNode, blockWholeScreen_, isAnalyticsNode_, isInstant_, beforeExecution_,
          afterExecution_, instantExecution_, analyticsValue_)
FIELDS_OF(CompleteNode, TutorialFlowNode)

Running TutorialNode::TutorialData() const {
  return RunningAt(*this);
}
std::string TutorialNode::TutorialIdentifier() const {
  return IdentifierOf(RunningAt(*this));
}
Running TutorialFlowNode::TutorialData() const {
  return RunningAt(*this);
}
std::string TutorialFlowNode::TutorialIdentifier() const {
  return IdentifierOf(RunningAt(*this));
}

Task<> TutorialFlowNode::Execute(CancelToken token) {
  // Decided once, so that the end lifts a block exactly when the start has set one, even if
  // AllowManualScreenBlocking answers differently by then.
  const bool blocks = blockWholeScreen_ && AllowManualScreenBlocking();
  if (blocks) BlockEverything(true);

  const int step = Blackboard().GetValue(zeph::Blackboard::NodeID).to<int>();
  // An instant step is reported and counted before its work: with the number at 3 it sends 3 and
  // leaves 4 for the next.
  if (isAnalyticsNode_ && instantExecution_) {
    Report(step, "instant");
    CountStep(step);
  } else if (isAnalyticsNode_ && beforeExecution_) {
    Report(step, "before");
  }

  try {
    co_await ExecuteTutorialNode(token);
  } catch (...) {  // a cancellation too: the runner looks at the token next
    // The exception ends here, so the lines below still run: the report is sent and the screen is
    // unblocked.
    logger_->E("TutorialFlowNode: An exception was thrown at {0}: {1}",
               {classOf(*this).name, console::trace(std::current_exception())}, std::current_exception());
  }

  // Uses the number read at the start, so the reports before and after carry the same id. Instant
  // steps are left out, having been counted already. A step that reports only before leaves the
  // number as it is.
  if (isAnalyticsNode_ && afterExecution_ && !instantExecution_) {
    Report(step, "after");
    CountStep(step);
  }
  if (blocks) BlockEverything(false);
}

void TutorialFlowNode::BlockEverything(bool isBlocked) {
  if (isBlocked)
    blocker_->Activate(*zeph::UITracker::Empty());
  else
    blocker_->Deactivate();
  // Panels and the world take taps separately, so both are switched together.
  worldClickFilterer_->SetFilterMode(isBlocked);
}

void TutorialFlowNode::Report(int step, const char* state) {
  analytics_->AddParameter("id", step);
  analytics_->AddParameter("content", analyticsValue_);
  analytics_->AddParameter("state", state);
  analytics_->AddParameter("type", std::string(classOf(*this).name));
  analytics_->SendAnalyticsEvent(TutorialIdentifier());
}

void TutorialFlowNode::CountStep(int step) {
  Blackboard().SetValue(zeph::Blackboard::NodeID, step + 1);
}

// Looking ahead

bool TutorialFlowNode::IsPassed(IFlowNode& node) {
  // A tutorial step is passed over only if it is marked as instant; of the other nodes, only
  // fillers and conditions are.
  if (auto* step = dynamic_cast<TutorialFlowNode*>(&node)) return step->isInstant_;
  return dynamic_cast<zeph::flow_nodes::FillerNode*>(&node) || dynamic_cast<zeph::flow_nodes::IfNode*>(&node);
}

// Follows the graph from this node, passing over instant steps, until it meets a Mark or a node
// that is not passed. From this step through an instant one to a dialogue node, asking for
// dialogue gives true; with an ordinary step between them, false.
template <class Mark>
bool TutorialFlowNode::NextStepIs() {
  std::set<IFlowNode*> walked;  // a circle of instant steps has no next one
  for (IFlowNode* node = this; walked.insert(node).second;) {
    IFlowNode* next = node->GetNextNode();
    const bool beginsRound = !next;
    // At the end of a loop's body the next round begins, so the walk goes on from the loop's own
    // node. Outside of a loop next stays null.
    if (beginsRound) next = Blackboard().Find(zeph::Blackboard::ActiveWhileLoop).find<IFlowNode>();
    // Tested before IsPassed, so that an instant step which is itself a Mark counts.
    if (dynamic_cast<Mark*>(next)) return true;
    // The loop's node is walked through although IsPassed would refuse it.
    if (!next || !(beginsRound || IsPassed(*next))) return false;
    node = next;
  }
  return false;
}

bool TutorialFlowNode::BackgroundUserIsNext() {
  return NextStepIs<ITutorialBackgroundUserNode>();
}
bool TutorialFlowNode::DialogueNodeIsNext() {
  return NextStepIs<ITutorialDialogueNode>();
}

Task<> TutorialActionNode::ExecuteTutorialNode(CancelToken) {
  // Act does all the work without suspending, so the token has nothing to cancel.
  Act();
  co_return;
}

}  // namespace ladle::world::inline tutorials
