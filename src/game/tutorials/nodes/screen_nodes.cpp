// Steps that open and close screens and parts of the head-up display.
#include "foundation/logging/logger.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/tutorials/framework/tutorial_node.hpp"
#include "game/tutorials/tutorial_dependent_system_handler.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline tutorials {

// Base that supplies the canvas manager and the screens' identifiers, so that a step below names
// in its own WANTS only what it needs besides.
class ScreenNode : public TutorialActionNode {
 protected:
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  WANTS(ScreenNode, canvases_, screens_);
};

/// For screens that need no data.
class RequestUINode final : public ScreenNode {
  DESCRIBED(RequestUINode);
  void Act() override { canvases_->RequestCanvas(canvasId_); }
  std::string canvasId_;
};
FIELDS_OF(RequestUINode, TutorialFlowNode, canvasId_)

class CloseAllUINode final : public ScreenNode {
  DESCRIBED(CloseAllUINode);
  void Act() override { canvases_->CloseAllCanvases(ignoreStatic_); }
  bool ignoreStatic_ = false;
};
FIELDS_OF(CloseAllUINode, TutorialFlowNode, ignoreStatic_)

class CloseSingleUINode final : public ScreenNode {
  DESCRIBED(CloseSingleUINode);
  void Act() override {
    // Closing is left out where the screen is not open. The signal below depends on the identifier
    // alone and is fired either way, after the closing.
    if (canvases_->IsCanvasOpen(canvasId_)) canvases_->CloseCanvas(canvasId_);
    if (canvasId_ == screens_->SuccessfulProductUnlockedUIIdentifier()) signals_->fire(SuccessfulProductUnlockClosed{});
  }

  std::string canvasId_;
  SignalBus* signals_ = nullptr;
  WANTS(CloseSingleUINode, signals_);
};
FIELDS_OF(CloseSingleUINode, TutorialFlowNode, canvasId_)

/// The world's title card counts as seen then.
class CloseWorldIntroUINode final : public ScreenNode {
  DESCRIBED(CloseWorldIntroUINode);
  void Act() override {
    // Here a screen that is not open is worth a warning and an early return, so the world is
    // marked as opened only after its title card has been told to close.
    if (!canvases_->IsCanvasOpen(screens_->WorldIntroUIIdentifier()))
      return logger_->W("Trying to close WorldIntroUI but it doesn't appear to be opened in UICanvasManager");
    canvases_->CloseCanvas(screens_->WorldIntroUIIdentifier());
    worlds_->WorldOpenedForTheFirstTime();
  }

  WorldUnlockAccessor* worlds_ = nullptr;
  WANTS(CloseWorldIntroUINode, worlds_);
};
FIELDS_OF(CloseWorldIntroUINode, TutorialFlowNode)

/// Switches all of the head-up display on or off.
class EnableInGameUICanvasNode final : public ScreenNode {
  DESCRIBED(EnableInGameUICanvasNode);
  void Act() override {
    const std::string& display = screens_->InGameUIIdentifier();
    state_ ? canvases_->EnableUI(display) : canvases_->DisableUI(display);
  }
  // False unless the data says otherwise, so a node left at its default switches the display off.
  bool state_ = false;
};
FIELDS_OF(EnableInGameUICanvasNode, TutorialFlowNode, state_)

/// Moves parts of the display that still wait for a tutorial.
class SetUIElementStateNode final : public TutorialActionNode {
 public:
  struct Data {
    std::string uiElementId;
    bool state = false, forceInstant = false;
    float lerpTime = 0;
    DESCRIBED(Data);
  };

 private:
  DESCRIBED(SetUIElementStateNode);
  void Act() override {
    // The entries are applied in the order of the list, so with one element listed twice the later
    // call comes last. An instant change passes a time of 0: with forceInstant a lerpTime of 0.5
    // is handed over as 0, without it as 0.5.
    for (const Data& one : toApply_)
      gates_->SetUIElementState(one.uiElementId, one.state, one.forceInstant, one.forceInstant ? 0 : one.lerpTime);
  }

  std::vector<Data> toApply_;
  TutorialDependentSystemHandler* gates_ = nullptr;
  WANTS(SetUIElementStateNode, gates_);
};
// The nested type needs its own field list, because toApply_ holds entries of it and the node's
// list names only the vector.
FIELDS(SetUIElementStateNode::Data, uiElementId, state, forceInstant, lerpTime)
FIELDS_OF(SetUIElementStateNode, TutorialFlowNode, toApply_)

}  // namespace ladle::world::inline tutorials
