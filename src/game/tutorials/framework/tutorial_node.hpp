#pragma once
#include <memory>
#include <string>

#include "flow/graphs/node.hpp"
#include "foundation/forward.hpp"
#include "game/world_core/forward.hpp"

/// The bases of a tutorial's nodes:
///
///   class WaveNode final : public TutorialFlowNode {
///     Task<> ExecuteTutorialNode(CancelToken token) override { co_await chef_->Wave(token); }
///     DESCRIBED(WaveNode);
///   };
///   FIELDS_OF(WaveNode, TutorialFlowNode)
namespace ladle::world::inline tutorials {

class ITutorialAnalyticsAdapter;
class IUIBlockerManager;
struct TutorialData;

/// What a tutorial's run finds on its blackboard.
inline constexpr std::string_view TutorialDataKey = "tutorialData", IsAttemptedKey = "isAttempted";

// Marks of steps
/// It dims the screen, so the step before it leaves the dimming up.
struct ITutorialBackgroundUserNode {};
/// It shows a line, so the step before it leaves the panel up.
struct ITutorialDialogueNode {};
/// It takes no time. Looking ahead goes by a step's `isInstant` alone.
struct IInstantNode {};
struct IForcedAnalyticsNode {};

/// A node that only answers. Its FIELDS_OF names BaseNode.
class TutorialNode : public zeph::BaseNode {
 public:
  /// The tutorial that runs; none in any other graph, and its identifier is empty there.
  std::shared_ptr<const tutorials::TutorialData> TutorialData() const;
  std::string TutorialIdentifier() const;
};

/// One that answers from a single service of the world.
template <class Source>
class AnswerFrom : public TutorialNode {
 protected:
  Source* source_ = nullptr;
  WANTS(AnswerFrom, source_);
};

/// A step. While it runs nothing can be touched, and it is reported if its data says so. Whatever its work throws is
/// logged, and the tutorial goes on: the player is never stuck at a broken step.
class TutorialFlowNode : public zeph::FlowNode {
 public:
  Task<> Execute(CancelToken token) final;

  std::shared_ptr<const tutorials::TutorialData> TutorialData() const;
  std::string TutorialIdentifier() const;
  // Of the next step that is not instant, also round the end of a loop's body
  bool BackgroundUserIsNext();
  bool DialogueNodeIsNext();

 protected:
  virtual Task<> ExecuteTutorialNode(CancelToken token) = 0;
  /// False for those that block touches by themselves, or must not.
  virtual bool AllowManualScreenBlocking() const { return true; }
  void BlockEverything(bool isBlocked);

  bool blockWholeScreen_ = true;
  bool isInstant_ = false;  // those who look ahead pass it
  bool isAnalyticsNode_ = false, beforeExecution_ = false, afterExecution_ = false, instantExecution_ = false;
  std::string analyticsValue_;

  IUIBlockerManager* blocker_ = nullptr;
  IWorldClickableFilterer* worldClickFilterer_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;

 private:
  DESCRIBED(TutorialFlowNode);
  void Report(int step, const char* state);
  void CountStep(int step);
  template <class Mark>
  bool NextStepIs();
  static bool IsPassed(IFlowNode& node);

  ITutorialAnalyticsAdapter* analytics_ = nullptr;
  WANTS(TutorialFlowNode, blocker_, worldClickFilterer_, analytics_, logger_);
};

/// A step that is done at once. Its FIELDS_OF names TutorialFlowNode.
class TutorialActionNode : public TutorialFlowNode, public IInstantNode {
  Task<> ExecuteTutorialNode(CancelToken token) final;
  virtual void Act() = 0;
};

/// The tutorial is complete from the moment the run gets here, whatever follows. Not so in a loop or a sub-graph.
class CompleteNode final : public TutorialActionNode {
  void Act() override {}
  DESCRIBED(CompleteNode);
};

}  // namespace ladle::world::inline tutorials
