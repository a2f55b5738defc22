#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/missions/mission_accessor.hpp"
#include "game/missions/ui/mission_actions.hpp"
#include "game/missions/ui/mission_card.hpp"
#include "game/presentation/panels/pop.hpp"
#include "kernel/class.hpp"

namespace ladle::world::inline ui {

/// A mission's card in the list. It glows at the goal, and turns when a new mission comes.
class StandardMissionElement final : public MissionCard {
 public:
  void Claim() { actions_->Claim(Mission(), *claimRewardButton_); }
  void Go() { actions_->Go(Mission()); }

 private:
  DESCRIBED(StandardMissionElement);
  void OnShown() override;
  void OnGoalAchieved() override;
  void PlaySwitchAnimation(float delay) override;
  void StopAnimations() override { glow_.kill(); }
  void AnimateBackgroundGlow();

  Ref<MissionActions> actions_;
  Ref<Rectangle> claimRewardButton_;
  std::vector<Ref<Object>> signature_;  // are there for the signature mission
  Ref<CanvasGroup> backgroundGlow_;
  Ref<Object> hint_;  // is there on a card that is at least so high
  float heightForHint_ = 0;
  float backgroundGlowTweenTime_ = 0.7f, regenSpinTime_ = 0.55f;

  Tween glow_;
};

FIELDS_OF(StandardMissionElement, MissionCard, actions_, claimRewardButton_, signature_, backgroundGlow_, hint_,
          heightForHint_, backgroundGlowTweenTime_, regenSpinTime_)
METHODS(StandardMissionElement, Claim, Go)

void StandardMissionElement::OnShown() {
  for (auto& part : signature_) part->setActive(Mission()->IsSignatureMission());
  hint_->setActive(need<Rectangle>(object()).size().y >= heightForHint_);
  if (Mission()->IsGoalAchieved() && !Mission()->IsRewardClaimed()) AnimateBackgroundGlow();
}

void StandardMissionElement::OnGoalAchieved() {
  Pulse(object(), 1.04f, 0.3);
  AnimateBackgroundGlow();
}

void StandardMissionElement::AnimateBackgroundGlow() {
  glow_.kill();
  glow_ = tweenValue(*this, 0.1f, 1, backgroundGlowTweenTime_, [this](float now) { backgroundGlow_->setAlpha(now); });
  glow_.ease(Ease::InOutSine).loops(Tween::forever, Repeat::BackAndForth);
}

/// From its edge: its back would show the new mission as done.
void StandardMissionElement::PlaySwitchAnimation(float delay) {
  Turn(270, 360, regenSpinTime_).delay(delay).ease(Ease::InOutSine);
}

}  // namespace ladle::world::inline ui
