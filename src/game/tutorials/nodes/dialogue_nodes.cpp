/*
 * Shows a tutorial's lines and the tint behind them. A step sets up its tint, starts its line with
 * the dialogue manager and looks each frame whether one of its exits is met. It then looks ahead
 * in the graph: what the next step uses too is left up, and the clean-up takes down the rest. Line
 * and tint belong to managers that outlive the step, so a second kind of step exists to clear
 * both.
 */
#include <optional>

#include "flow/triggers/event_trigger.hpp"
#include "foundation/tracking/ui_tracker.hpp"
#include "game/tutorials/framework/blockers.hpp"
#include "game/tutorials/framework/dialogue.hpp"
#include "game/tutorials/framework/tutorial_node.hpp"
#include "game/tutorials/nodes/node_tools.hpp"
#include "kernel/after_seconds.hpp"
#include "kernel/class.hpp"
#include "kernel/contains.hpp"

namespace ladle::world::inline tutorials {

enum class DialogueBackgroundStyle { None, Static, Gradient, Tracker };
ENUM(DialogueBackgroundStyle, None, Static, Gradient, Tracker)

/// With None the step ends at once, and its line stays until another takes its place or it is cleared.
enum class DialogueExitMethod { Click = 1, Timer = 2, Event = 4, None = 8 };
ENUM(DialogueExitMethod, Click, Timer, Event, None)

/// Shows a line until the first of its exits. Without any it never ends.
class DialogueNode final : public TutorialFlowNode, public ITutorialBackgroundUserNode, public ITutorialDialogueNode {
  DESCRIBED(DialogueNode);
  Task<> ExecuteTutorialNode(CancelToken token) override;
  bool AllowManualScreenBlocking() const override { return false; }
  bool EndsBy(DialogueExitMethod method) const { return contains(exitMethod_, method); }
  /// What stays clear of the tint; none where there is no tint.
  Owned<zeph::UITracker> ShowBackground();
  Dialogue Line() const;

  bool useSpeaker_ = false, isSkippable_ = true, useSpecialScreenCenter_ = false;
  std::string speaker_, text_, localizationTableName_, localizationKey_;
  DialogueBackgroundStyle backgroundStyle_ = DialogueBackgroundStyle::None;
  std::string registrator_;
  zeph::Padding trackerPadding_;
  Colour backgroundColor_{0, 0, 0, 0};
  float screenPosition_ = 0, screenSize_ = 0.25f;
  // Several may be listed, and the first one met ends the step. None overrules the others, as
  // nothing is waited for then.
  std::vector<DialogueExitMethod> exitMethod_;
  float skipTextInputBlockTime_ = 0, endDialogueInputBlockTime_ = 0, exitTimer_ = 0;
  zeph::EventTrigger eventTrigger_;

  IUIVisualBlockerManager* visualBlocker_ = nullptr;
  IDialogueManager* dialogueManager_ = nullptr;
  SignalBus* signalBus_ = nullptr;
  WANTS(DialogueNode, visualBlocker_, dialogueManager_, signalBus_);
};

FIELDS_OF(DialogueNode, TutorialFlowNode, useSpeaker_, speaker_, text_, localizationTableName_, localizationKey_,
          isSkippable_, useSpecialScreenCenter_, backgroundStyle_, registrator_, trackerPadding_, backgroundColor_,
          screenPosition_, screenSize_, exitMethod_, skipTextInputBlockTime_, endDialogueInputBlockTime_, exitTimer_,
          eventTrigger_)

Task<> DialogueNode::ExecuteTutorialNode(CancelToken token) {
  using enum DialogueExitMethod;
  // Declared before cleanUp, as the flags are, and so destroyed after it: the clean-up still reads
  // them all.
  Owned<zeph::UITracker> tracker = ShowBackground();
  // Both start as false, so a step that is cancelled or fails by an exception takes its line and
  // tint down. They are set only once the wait is over.
  bool keepsLine = false, keepsTint = false, isHeard = false;
  CleanUp cleanUp;
  cleanUp += [&, this] {
    if (!keepsLine) dialogueManager_->EndDialogue();
    // With None or Gradient there is no tracker, so the step leaves the visual blocker as it is.
    if (tracker && !keepsTint) visualBlocker_->Deactivate();
  };

  // Set for either value, so a line without a special centre undoes the setting of the one before.
  dialogueManager_->SetCameraCenterState(useSpecialScreenCenter_);
  // Not awaited here: its end counts only where Click is among the exits, and is asked for in the
  // wait below.
  const Task<> line = dialogueManager_->StartSequence(token, TutorialData(), Line());
  if (!EndsBy(None)) {
    Subscription hearing;
    // Only this subscription sets isHeard, so the wait need not ask for Event again. A signal
    // fired before this point is not heard.
    if (EndsBy(Event)) hearing = eventTrigger_.Follow(*signalBus_, [&](const AnySignal&) { isHeard = true; });
    // Runs from the start of the line, not from its end. With Click and Timer listed and
    // exitTimer_ at 3, a line done after 2 seconds ends the step then, and one still open ends it
    // at 3.
    const auto isTime = afterSeconds(exitTimer_);
    co_await nextFrameWhen([&] { return isHeard || (EndsBy(Click) && line.isDone()) || (EndsBy(Timer) && isTime()); },
                           token);
  }
  // Asked apart, since the next step may need only one of the two. Another DialogueNode bears both
  // marks, so both stay up and nothing flickers between two lines.
  keepsLine = EndsBy(None) || DialogueNodeIsNext();
  keepsTint = BackgroundUserIsNext();
}

Owned<zeph::UITracker> DialogueNode::ShowBackground() {
  using enum DialogueBackgroundStyle;
  // The step before keeps its tint for any DialogueNode, whatever the style, so one without a
  // background has to remove it.
  if (backgroundStyle_ == None) visualBlocker_->Deactivate();
  // A gradient is drawn with the dialogue, by way of Line(), and needs no tracker.
  if (backgroundStyle_ == None || backgroundStyle_ == Gradient) return {};
  // Static tracks nothing, so no part stays clear. Only Tracker reads registrator_ and
  // trackerPadding_.
  Owned<zeph::UITracker> tracker =
      backgroundStyle_ == Static ? zeph::UITracker::Empty()
                                 : makeOwned<zeph::UITracker>(std::vector{&Registered<Rectangle>(registrator_)},
                                                              zeph::UITrackerSettings{.Padding = trackerPadding_});
  visualBlocker_->SetColor(backgroundColor_);
  visualBlocker_->SetTarget(*tracker);
  tracker->StartTracking();
  return tracker;
}

Dialogue DialogueNode::Line() const {
  // The colour goes along in every style, but useGradient is set for Gradient alone. isSkippable_
  // is turned round, as the dialogue asks for the opposite.
  return {.useSpeaker = useSpeaker_,
          .speaker = speaker_,
          .text = text_,
          .localizationTableName = localizationTableName_,
          .localizationKey = localizationKey_,
          .unskippable = !isSkippable_,
          .endWithClick = EndsBy(DialogueExitMethod::Click),
          .useGradient = backgroundStyle_ == DialogueBackgroundStyle::Gradient,
          .gradientColor = backgroundColor_,
          .position = screenPosition_,
          .size = screenSize_,
          .timeUntilSkipText = skipTextInputBlockTime_,
          .timeUntilEndDialogue = endDialogueInputBlockTime_};
}

/// Takes the line away, and the tint.
class ClearDialogueNode final : public TutorialActionNode {
  DESCRIBED(ClearDialogueNode);
  void Act() override {
    // Also ends a line that a step with the exit None has left behind.
    dialogueManager_->EndDialogue();
    visualBlocker_->Deactivate();
  }

  IDialogueManager* dialogueManager_ = nullptr;
  IUIVisualBlockerManager* visualBlocker_ = nullptr;
  WANTS(ClearDialogueNode, dialogueManager_, visualBlocker_);
};
FIELDS_OF(ClearDialogueNode, TutorialFlowNode)

}  // namespace ladle::world::inline tutorials
