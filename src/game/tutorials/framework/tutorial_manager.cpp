/*
 * Runs the graph of one tutorial at a time and records how far the player has come. StartTutorial
 * holds the ongoing flag while RunTutorial checks the data, fills a new blackboard for the nodes,
 * executes the graph and sorts the result into success, interruption or failure. Meanwhile the
 * runner reports nodes to ExtraProcesses, which notes the current step and marks completion.
 * Failures leave as a ZephTutorialException.
 */
#include "game/tutorials/framework/tutorial_manager.hpp"

#include "foundation/logging/logger.hpp"
#include "game/tutorials/framework/tutorial_data.hpp"
#include "game/tutorials/framework/tutorial_node.hpp"
#include "game/tutorials/framework/tutorial_services.hpp"
#include "kernel/class.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"
#include "kernel/while.hpp"

namespace ladle::world::inline tutorials {
namespace {

[[noreturn]] void Fail(const std::string& tutorialId, std::exception_ptr cause) {
  try {
    // Thrown again just to be caught, because throw_with_nested nests the exception being handled
    // at that moment. The cause must not be null.
    std::rethrow_exception(cause);
  } catch (...) {
    std::throw_with_nested(ZephTutorialException(tutorialId.empty() ? "EMPTY" : tutorialId));
  }
}

void Check(const TutorialData* data) {
  auto lack = [](const char* what) { return std::make_exception_ptr(std::invalid_argument(what)); };
  // Comes first, since the next check reads the graph and identifier through the pointer.
  if (!data) Fail("unknown", lack("Provided TutorialData was null"));
  if (!data->graph) Fail(data->identifier, lack("Provided TutorialData doesn't have an assigned graph."));
}

long Frame() {
  return Loop::current().clock().frame();
}

}  // namespace

ZephTutorialException::ZephTutorialException(const std::string& tutorialId)
    : std::runtime_error("The tutorial with id '" + tutorialId + "' encountered an exception while running") {}

Task<bool> TutorialManager::StartTutorial(CancelToken token, std::shared_ptr<const TutorialData> data) {
  if (tutorialOngoing_) co_return false;
  // Held in the coroutine's frame, so the flag falls when the run ends, by an exception too.
  While running(tutorialOngoing_);
  logger_.D("Frame Count: {0} Tutorial Will Run", {Frame()});
  co_await RunTutorial(token, data);
  co_return true;
}

Task<> TutorialManager::RunTutorial(CancelToken token, std::shared_ptr<const TutorialData> data) {
  Check(data.get());
  // The reference stays valid across the co_await because the data parameter shares ownership of
  // the tutorial.
  const std::string& id = data->identifier;
  auto blackboard = std::make_shared<zeph::Blackboard>();
  blackboard->SetValue(TutorialDataKey, *data);
  // Read before SetTutorialAttempted below; the other way round, a first run would already look
  // like a repeated one.
  blackboard->SetValue(IsAttemptedKey, marks_.IsTutorialAttempted(id));
  // TutorialFlowNode reads this as the step number of its reports and counts it up.
  blackboard->SetValue(zeph::Blackboard::NodeID, 0);
  marks_.SetTutorialAttempted(id);

  Owned<zeph::GraphRunner> runner = runners_(data->graph, blackboard);
  runner->AssignExtraProcessor(std::bind_front(&TutorialManager::ExtraProcesses, this));
  logger_.D("Frame Count: {0} Tutorial Executing", {Frame()});
  zeph::FlowNodeResult result = co_await runner->Execute(token);
  logger_.D("Frame Count: {0} Tutorial Executed", {Frame()});

  if (result.IsSuccess) {
    logger_.I("Tutorial '{0}' ran successfully", {id});
    // A CompleteNode may have marked it during the run, and then it is not marked again. Without
    // autoCompleteOnReachedExit, reaching the end marks nothing.
    if (data->autoCompleteOnReachedExit && !marks_.IsTutorialCompleted(id)) marks_.SetTutorialComplete(id);
  } else if (result.WasInterrupted()) {
    // A cancelled run returns normally, so StartTutorial still answers true.
    logger_.W("Tutorial '{0}' was cancelled", {id});
  } else {
    Fail(id, result.ThrownException);
  }
}

void TutorialManager::ExtraProcesses(zeph::IFlowNode& node, zeph::NodeProcessorState state) {
  if (state != zeph::NodeProcessorState::Before) return;
  currentStep_ = std::string(classOf(node).name) + " " + node.Guid();
  // Completion is marked as the node begins, so it stands even if the graph is cancelled or fails
  // afterwards.
  if (auto* complete = dynamic_cast<CompleteNode*>(&node)) marks_.SetTutorialComplete(complete->TutorialIdentifier());
}

}  // namespace ladle::world::inline tutorials
