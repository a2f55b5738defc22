/*
 * Fills in what MissionCard leaves open for the head-up display: the look of a fresh mission, the
 * show at its goal, and the entrance of a new one. The base calls OnShown once the view has the
 * mission, and OnGoalAchieved when the view reports the goal. Two sequences run apart from each
 * other, setup_ for the entrance and goal_ for the goal, and StopAnimations ends each in its own
 * way. A tap opens a screen that depends on whether the mission is claimed.
 */
#include "engine/motion/object_tweens.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/graphics/canvas_particles.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "game/missions/mission_accessor.hpp"
#include "game/missions/ui/mission_card.hpp"
#include "game/missions/ui/mission_popup_data.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/presentation/widgets/purchase_widgets.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/class.hpp"

namespace ladle::world::inline ui {

/// A mission's card on the head-up display. At the goal it turns gold and shows a tick, then what there is to claim.
class HeaderMissionElement final : public MissionCard {
 public:
  /// One that is claimed leads to the list, where the reward of its group is.
  void OnOpenPopup();

 private:
  DESCRIBED(HeaderMissionElement);
  void OnShown() override;
  void OnGoalAchieved() override;
  void PlaySwitchAnimation(float delay) override;
  void StopAnimations() override;
  void Gild(float share);

  Ref<Object> missionIcon_, barAnimParent_, tickParent_, rewardIcon_;
  Ref<CanvasGroup> incomplete_, completedBackground_, progressText_;
  Ref<ProgressBarClaimTweenHandler> highlights_;
  Ref<CanvasParticles> goalAchievedParticle_;
  Ref<zeph::ZephAudioPlayer> goalAchievedAudioPlayer_;
  float scaleUpAmount_ = 1.3f, scaleUpDuration_ = 0.25f, scaleDownDuration_ = 0.2f, amountFadeInDuration_ = 0.2f;
  float goalAchievedColorFadeDuration_ = 0.3f, tickDuration_ = 2;

  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  Tween setup_, goal_;
  WANTS(HeaderMissionElement, canvases_, screens_);
};

FIELDS_OF(HeaderMissionElement, MissionCard, missionIcon_, barAnimParent_, tickParent_, rewardIcon_, incomplete_,
          completedBackground_, progressText_, highlights_, goalAchievedParticle_, goalAchievedAudioPlayer_,
          scaleUpAmount_, scaleUpDuration_, scaleDownDuration_, amountFadeInDuration_, goalAchievedColorFadeDuration_,
          tickDuration_)
METHODS(HeaderMissionElement, OnOpenPopup)

void HeaderMissionElement::OnOpenPopup() {
  // A card that has let go of its mission can still be on the screen, as while it turns away, and
  // then a tap does nothing.
  if (!Mission()) return;
  if (Mission()->IsRewardClaimed())
    canvases_->RequestCanvas(screens_->MissionsUIIdentifier(), OpenTypeOnlyUIData{"Header"});
  else
    canvases_->RequestCanvas(MissionPopupCanvasData::canvasIdentifier, MissionPopupCanvasData{"Popup", Mission()});
}

// Sets every part that a goal sequence may have left half way, since StopAnimations only kills
// that one. A mission that is at its goal already goes straight to the reward icon, without the
// tick.
void HeaderMissionElement::OnShown() {
  const bool isAchieved = Mission()->IsGoalAchieved();
  Gild(isAchieved ? 1 : 0);
  tickParent_->setActive(false);
  rewardIcon_->setActive(isAchieved);
  // A claimed mission shows the back of its card, so its highlights stay at rest.
  if (isAchieved && !Mission()->IsRewardClaimed()) highlights_->AnimateHighlights();
}

// Plays over what OnShown has set for an unfinished mission: with the default times it is gold
// after 0.3 seconds, and 2 seconds later the reward icon takes the place of the tick.
void HeaderMissionElement::OnGoalAchieved() {
  goalAchievedAudioPlayer_->Play();
  goal_.kill();
  goal_ = Sequence(*this)
              .append(tweenValue(*this, 0, 1, goalAchievedColorFadeDuration_, [this](float share) { Gild(share); }))
              .call([this] {
                goalAchievedParticle_->play();
                Pulse(completedBackground_->object(), 1.12f, 0.3);  // and not the touch area with it
                PopIn(*tickParent_, 0.3);
                highlights_->AnimateHighlights();
              })
              .wait(tickDuration_)
              .call([this] {
                tickParent_->setActive(false);
                PopIn(*rewardIcon_, 0.3);
              })
              .play(scene());
}

// Between 0 and 1 both backgrounds are on, and the gold one fades in over the other. At 0.5 it is
// half clear; at exactly 1 the incomplete one is switched off, and at 0 the gold one.
void HeaderMissionElement::Gild(float share) {
  completedBackground_->object().setActive(share > 0);
  completedBackground_->setAlpha(share);
  incomplete_->object().setActive(share < 1);
}

void HeaderMissionElement::PlaySwitchAnimation(float delay) {
  // The starting values are set before the wait, so that nothing of the mission shows early. The
  // bar keeps its height and grows from no width.
  missionIcon_->setLocalScale({0, 0, 1});
  barAnimParent_->setLocalScale({0, 1, 1});
  progressText_->setAlpha(0);
  const glm::vec3 swollen{scaleUpAmount_, scaleUpAmount_, 1};
  setup_ =
      Sequence(*this)
          .wait(delay)
          .append(scaleTo(*missionIcon_, swollen, scaleUpDuration_).ease(Ease::OutQuad))
          .join(scaleTo(*barAnimParent_, {1, scaleUpAmount_, 1}, scaleUpDuration_).ease(Ease::OutQuad))
          .append(scaleTo(*missionIcon_, glm::vec3(1), scaleDownDuration_))
          .join(scaleTo(*barAnimParent_, glm::vec3(1), scaleDownDuration_))
          .append(tweenValue(*this, 0, 1, amountFadeInDuration_, [this](float now) { progressText_->setAlpha(now); }))
          .play(scene());
  // Turn sets 270 degrees at once, so the card stands on its edge through the delay, and it cannot
  // be touched until the turn is over. It ends at 360, which looks like the front at 0.
  Turn(270, 360, scaleUpDuration_).delay(delay).ease(Ease::OutQuad);
}

void HeaderMissionElement::StopAnimations() {
  // The entrance is completed and not killed, or the icon and the bar could stay at a scale of 0
  // and the text unseen.
  setup_.complete();
  goal_.kill();
  highlights_->ClearHighlightAnim();
}

}  // namespace ladle::world::inline ui
