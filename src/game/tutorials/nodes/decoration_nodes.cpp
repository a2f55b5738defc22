// Steps in the decoration mode. Where they say `open`, they mean the spots' markers or the mode itself.
#include "game/decoration/decoration_mode_ui_manager.hpp"
#include "game/decoration/ui/decoration_spot_ui_manager.hpp"
#include "game/tutorials/framework/tutorial_node.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline tutorials {

class DecorationNode : public TutorialActionNode {
 protected:
  DecorationModeUIManager* mode_ = nullptr;
  SignalBus* signals_ = nullptr;
  WANTS(DecorationNode, mode_, signals_);
};

/// At once, without the paint.
class ChangeDecoModeNode final : public DecorationNode {
  DESCRIBED(ChangeDecoModeNode);
  void Act() override {
    mode_->SetVisibility(open_);
    if (!openSpots_) signals_->fire(FocusForceClose{});
  }
  bool open_ = false, openSpots_ = false;
};
FIELDS_OF(ChangeDecoModeNode, TutorialFlowNode, open_, openSpots_)

class ChangeDecoFocusNode final : public DecorationNode {
  DESCRIBED(ChangeDecoFocusNode);
  void Act() override { mode_->SetFocus(!open_); }
  bool open_ = false;
};
FIELDS_OF(ChangeDecoFocusNode, TutorialFlowNode, open_)

/// While it is locked, only those markers come and go that the next kind of step has named.
class LockFocusChangeFromScript final : public DecorationNode {
  DESCRIBED(LockFocusChangeFromScript);
  void Act() override { mode_->FocusChangeLockedByTutorial = locked_; }
  bool locked_ = false;
};
FIELDS_OF(LockFocusChangeFromScript, TutorialFlowNode, locked_)

class ChangeDecoFocusForGivenSpotIndicatorsNode final : public TutorialActionNode {
 public:
  INJECT(ChangeDecoFocusForGivenSpotIndicatorsNode, (DecorationSpotUIManager & spots)) { spots_ = &spots; }

 private:
  DESCRIBED(ChangeDecoFocusForGivenSpotIndicatorsNode);
  void Act() override { spots_->SetFocus(!open_, clusterIdsToChangeVisibility_); }

  bool open_ = false;
  std::vector<std::string> clusterIdsToChangeVisibility_;
  Ref<DecorationSpotUIManager> spots_;
};
FIELDS_OF(ChangeDecoFocusForGivenSpotIndicatorsNode, TutorialFlowNode, open_, clusterIdsToChangeVisibility_)

/// Tells that a switch of the mode is over, which brings the counter of its tokens.
class OpenDecorationGemNode final : public DecorationNode {
  DESCRIBED(OpenDecorationGemNode);
  void Act() override { signals_->fire(DecorationSwitching{false}); }
};
FIELDS_OF(OpenDecorationGemNode, TutorialFlowNode)

}  // namespace ladle::world::inline tutorials
