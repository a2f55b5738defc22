#pragma once
#include <stdexcept>
#include <string>

#include "flow/graphs/graph_runner.hpp"
#include "game/world_core/interfaces/tutorial_manager.hpp"
#include "kernel/while.hpp"

namespace ladle::world::inline tutorials {

class ITutorialDataAccess;

/// Its cause is nested in it.
class ZephTutorialException : public std::runtime_error {
 public:
  explicit ZephTutorialException(const std::string& tutorialId);
};

/// Runs one tutorial's graph at a time, and marks the tutorial as attempted and as complete.
class TutorialManager final : public ITutorialManager, public Lifetime {
 public:
  INJECTED(TutorialManager, (zeph::GraphRunner::Factory runners, ITutorialDataAccess& marks, zeph::IZephLogger& logger))
      : runners_(std::move(runners)), marks_(marks), logger_(logger) {}

  Task<bool> StartTutorial(CancelToken token, std::shared_ptr<const TutorialData> data) override;
  bool ActiveTutorialExists() const override { return tutorialOngoing_ && !isResting_; }
  /// For a step that leaves the player alone: as long as this is held, its tutorial keeps no popup waiting.
  While Rest() { return While(isResting_); }
  /// For developers: the class and guid of the node that began last.
  const std::string& CurrentStep() const { return currentStep_; }

 private:
  Task<> RunTutorial(CancelToken token, std::shared_ptr<const TutorialData> data);
  void ExtraProcesses(zeph::IFlowNode& node, zeph::NodeProcessorState state);

  zeph::GraphRunner::Factory runners_;
  ITutorialDataAccess& marks_;
  zeph::IZephLogger& logger_;
  bool tutorialOngoing_ = false, isResting_ = false;
  std::string currentStep_;
};

}  // namespace ladle::world::inline tutorials
