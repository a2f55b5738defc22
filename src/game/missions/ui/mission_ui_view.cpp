/*
 * Runs the missions screen by handing its parts their data and keeping them up to date while it is
 * open. Opening starts the cover, then fills the group reward, the progress bar, the cards and the
 * stars in that order. Changes of the active group and of the stars arrive through subscriptions
 * held in whileOpen_, whereas the cover, the cards and the group reward are stopped by hand in
 * OnUIClosed. Whatever is started by hand on opening needs its counterpart there.
 */
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/missions/mission_group_accessor.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/missions/ui/mission_actions.hpp"
#include "game/missions/ui/mission_card.hpp"
#include "game/missions/ui/mission_group_reward_control.hpp"
#include "game/missions/ui/missions_progress_control.hpp"
#include "game/missions/ui/star_controls.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/canvases/restaurant_cover.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/level_accessor.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

/// The list: the world's stars, the missions of the active group, and what that gives as a whole, or after the last of
/// those rewards what all missions lead to. Boosts do not run out behind it.
class MissionUIView final : public UICanvasBase<OpenTypeOnlyUIData> {
 public:
  INJECT(MissionUIView, (MissionGroupContextAccessor & groups, const MissionSystemAccessor& missions,
                         StarAccessor& stars, ITimeline& timeline)) {
    groups_ = &groups;
    missions_ = &missions;
    stars_ = &stars;
    // The cover needs the timeline, so it can only be built here; until then a default one stands
    // in the field.
    cover_ = RestaurantCover(timeline);
  }
  void OnGroupClaimClicked();

 private:
  DESCRIBED(MissionUIView);
  void OnUIOpened(const OpenTypeOnlyUIData&) override;
  void OnUIClosed(bool) override;
  OpenTypeOnlyUIData Sample() override { return {"Header"}; }
  MissionGroupAccessor* ActiveGroup() const;

  Ref<MissionCardGroup> cards_;
  Ref<MissionActions> actions_;
  Ref<MissionGroupRewardControl> missionGroupRewardControl_;
  Ref<Object> way_;
  Ref<MissionsProgressControl> missionProgressControl_;
  Ref<EarnedStarsControl> earnedStarsControl_;
  Ref<StarProgressControl> starProgressControl_;

  MissionGroupContextAccessor* groups_ = nullptr;
  const MissionSystemAccessor* missions_ = nullptr;
  StarAccessor* stars_ = nullptr;
  RestaurantCover cover_;
};

FIELDS_OF(MissionUIView, CanvasUI, cards_, actions_, missionGroupRewardControl_, way_, missionProgressControl_,
          earnedStarsControl_, starProgressControl_)
METHODS(MissionUIView, OnGroupClaimClicked)

MissionGroupAccessor* MissionUIView::ActiveGroup() const {
  const int active = groups_->GetActiveGroup();
  // The id has to be valid before Get is called with it. Callers get null both for an invalid id
  // and for a group that does not exist at the moment.
  if (!groups_->IsGroupIdValid(active)) return nullptr;
  MissionGroupAccessor& group = groups_->Get(active);
  return group.MissionGroupCurrentlyExists() ? &group : nullptr;
}

void MissionUIView::OnUIOpened(const OpenTypeOnlyUIData&) {
  cover_.Open();

  // The reward comes first: the cards share the room that it leaves.
  auto showReward = [this] {
    missionGroupRewardControl_->Activate(ActiveGroup());
    // Reads whether the reward is on, so it must follow Activate. The way takes the reward's place
    // when that is off, until the world's reward has been claimed; after that neither is there.
    way_->setActive(!missionGroupRewardControl_->object().isOn() && !missions_->IsWorldCompleteRewardClaimed());
  };
  showReward();
  missionProgressControl_->Follow(whileOpen_);
  whileOpen_ += Signals().on<ActiveMissionGroupChanged>(showReward);
  cards_->Follow();

  earnedStarsControl_->Show();
  starProgressControl_->Show(0);
  // The first picture above appears at once, with 0 seconds and no celebration; later changes
  // glide for 0.8 seconds and celebrate.
  whileOpen_ += stars_->RegisterToDataChange([this] {
    earnedStarsControl_->Celebrate();
    starProgressControl_->Show(0.8);
  });
}

void MissionUIView::OnUIClosed(bool) {
  cover_.Close();
  cards_->StopFollowing();
  missionGroupRewardControl_->Deactivate();
}

void MissionUIView::OnGroupClaimClicked() {
  // Asks for the group anew, as it may have changed or gone since the reward was drawn; without
  // one the click does nothing.
  if (auto* group = ActiveGroup()) actions_->ClaimGroup(*group, need<Rectangle>(missionGroupRewardControl_->object()));
}

}  // namespace ladle::world::inline ui
