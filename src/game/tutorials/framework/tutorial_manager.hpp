#pragma once
#include <stdexcept>
#include <string>

#include "flow/graphs/graph_runner.hpp"
#include "game/world_core/interfaces/tutorial_manager.hpp"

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
  bool ActiveTutorialExists() const override { return tutorialOngoing_; }

 private:
  Task<> RunTutorial(CancelToken token, std::shared_ptr<const TutorialData> data);
  void ExtraProcesses(zeph::IFlowNode& node, zeph::NodeProcessorState state);

  zeph::GraphRunner::Factory runners_;
  ITutorialDataAccess& marks_;
  zeph::IZephLogger& logger_;
  bool tutorialOngoing_ = false;
};

}  // namespace ladle::world::inline tutorials
