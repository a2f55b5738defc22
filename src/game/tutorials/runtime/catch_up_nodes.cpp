// The steps of a world's catchUp graph. Both pass over a tutorial that is complete.
#include "flow/graphs/node.hpp"
#include "game/tutorials/framework/tutorial_services.hpp"
#include "game/tutorials/runtime/autocomplete.hpp"
#include "game/tutorials/runtime/tutorial_starter.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline tutorials {

/// Asks for a tutorial as its trigger would, and does not wait for it.
class StartTutorialNode final : public zeph::ActionNode {
  DESCRIBED(StartTutorialNode);
  void Act() override {
    if (!marks_->IsTutorialCompleted(tutorial_)) starter_->TutorialSequence(tutorial_).forget();
  }

  std::string tutorial_;
  TutorialStarter* starter_ = nullptr;
  ITutorialDataAccess* marks_ = nullptr;
  WANTS(StartTutorialNode, starter_, marks_);
};
FIELDS_OF(StartTutorialNode, FlowNode, tutorial_)

/// The player has outgrown these: they count as played.
class SkipTutorialsNode final : public zeph::ActionNode {
  DESCRIBED(SkipTutorialsNode);
  void Act() override {
    for (const std::string& tutorial : tutorials_) AutocompleteTutorial(tutorial, *marks_, *signals_);
  }

  std::vector<std::string> tutorials_;
  ITutorialDataAccess* marks_ = nullptr;
  SignalBus* signals_ = nullptr;
  WANTS(SkipTutorialsNode, marks_, signals_);
};
FIELDS_OF(SkipTutorialsNode, FlowNode, tutorials_)

}  // namespace ladle::world::inline tutorials
