/*
 * Shows a single mission in a popup whose title and height depend on how far the mission is.
 * Opening hands the mission to the view, and Fit reads it back from there, so Show has to come
 * first. When the view tells of the goal, Fit runs again and the claim button pulses. Both buttons
 * act on the mission that the view holds, and closing releases it.
 */
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/missions/mission_accessor.hpp"
#include "game/missions/mission_go_to_system.hpp"
#include "game/missions/mission_group_accessor.hpp"
#include "game/missions/ui/mission_actions.hpp"
#include "game/missions/ui/mission_popup_data.hpp"
#include "game/missions/ui/mission_view.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/panels/pop.hpp"
#include "kernel/class.hpp"

namespace ladle::world::inline ui {

/// One mission in full, with the way to where it is done, or its reward to claim.
class MissionPopupUIView final : public UICanvasBase<MissionPopupCanvasData> {
 public:
  void OnMissionClaimClicked();
  void OnGoButton() { actions_->Go(view_->Mission()); }

 private:
  DESCRIBED(MissionPopupUIView);
  void OnUIOpened(const MissionPopupCanvasData& data) override;
  void OnUIClosed(bool) override { view_->Release(); }
  MissionPopupCanvasData Sample() override;
  void Fit();

  Ref<MissionView> view_;
  Ref<MissionActions> actions_;
  Ref<Rectangle> panel_;
  float panelHeight_ = 0, heightWithoutButton_ = 0;
  Ref<Label> titleText_;
  Ref<Rectangle> claimRewardButton_;
  std::string missionString_, missionCompletedString_;

  MissionContextAccessor* missions_ = nullptr;
  const MissionGroupContextAccessor* groups_ = nullptr;
  WANTS(MissionPopupUIView, missions_, groups_);
};

FIELDS_OF(MissionPopupUIView, CanvasUI, view_, actions_, panel_, panelHeight_, heightWithoutButton_, titleText_,
          claimRewardButton_, missionString_, missionCompletedString_)
METHODS(MissionPopupUIView, OnMissionClaimClicked, OnGoButton)

MissionPopupCanvasData MissionPopupUIView::Sample() {
  const int group = groups_->GetActiveGroup();
  // Takes the first mission of the active group, or null when there is none, which OnUIOpened
  // accepts.
  return {"Popup", missions_->IsMissionValid(group, 0) ? missions_->Get(group, 0) : nullptr};
}

void MissionPopupUIView::OnUIOpened(const MissionPopupCanvasData& data) {
  // Fit reads the view's mission without a check, so it must not run when there is none.
  if (!data.MissionAccessor) return;
  view_->Show(data.MissionAccessor);
  Fit();
  whileOpen_ += view_->GoalAchieved().add([this] {
    Fit();
    Pulse(claimRewardButton_->object(), 1.1f, 0.3);
  });
}

void MissionPopupUIView::Fit() {
  const bool isAchieved = view_->Mission()->IsGoalAchieved();
  titleText_->setKey(isAchieved ? missionCompletedString_ : missionString_);
  // An achieved mission needs the button for claiming, another one only if there is somewhere to
  // go. With neither, the panel shrinks to the lower height and keeps its width.
  const bool hasButton = isAchieved || MissionGoToSystem::CanUseGoTo(view_->Mission()->QuorMissionBase());
  panel_->setSizeDelta({panel_->sizeDelta().x, hasButton ? panelHeight_ : heightWithoutButton_});
}

void MissionPopupUIView::OnMissionClaimClicked() {
  // A claim that is turned down leaves the popup open.
  if (actions_->Claim(view_->Mission(), *claimRewardButton_)) RequestClose();
}

}  // namespace ladle::world::inline ui
