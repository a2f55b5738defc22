/*
 * Draws the entries of the threshold list and handles taps on their rewards. A threshold derives a
 * state for its free and its pass reward from the pass and from isSurpassed_, and hands it down;
 * the reward turns it into icons, labels and a reaction to taps. Setup has to come before the
 * rest, as it hands both levels their pass.
 */
#include "game/events/pass/ui/threshold_entry.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/events/pass/ui/purchase_popup.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/presentation/widgets/floating_text.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/class.hpp"
#include "kernel/contains.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

using enum ClaimableState;
using enum EventPassRewardGroup;

FIELDS(SingleEventPassRewardUI, rewardIconImage_, rewardInfoText_, claimInfoText_, tickIcon_, claimButtonObject_,
       lockIcon_, claimedGround_, reward_, floatingText_)
METHODS(SingleEventPassRewardUI, OnClaimClicked, OnIconClicked)
FIELDS(SingleEventPassThresholdUI, freeRewardUI_, passRewardUI_, thresholdText_, number_, greenThresholdImage_,
       thresholdNotSurpassedTints_, colorAnimDuration_)

// A reward

void SingleEventPassRewardUI::SetReward(EventPassRewardGroup group, int threshold, QuorEventPassAccessor& pass,
                                        const SingleEventPassRewardUIData& looks) {
  group_ = group;
  threshold_ = threshold;
  pass_ = &pass;
  // A reward without text is hidden as a whole.
  object().setActive(!looks.RewardString.empty());
  rewardIconImage_->setPicture(looks.RewardIcon);
  rewardInfoText_->setText(looks.RewardString);
  // Both labels get the same text, since ChangeState shows one or the other.
  claimInfoText_->setText(looks.RewardString);
}

void SingleEventPassRewardUI::ChangeState(ClaimableState state) {
  // state_ starts empty, so the first call takes effect whatever the state. Later repeats stop
  // here, so Refresh can be called freely without a new pulse.
  if (std::exchange(state_, state) == state) return;
  lockIcon_->setActive(state == NotPurchased);
  claimButtonObject_->setActive(state == Surpassed);
  claimInfoText_->object().setActive(state == Surpassed);
  rewardInfoText_->object().setActive(state != Surpassed);
  tickIcon_->setActive(state == Claimed);
  claimedGround_->setActive(state == Claimed);
  reward_->setAlpha(state == Claimed ? 0.5f : 1);
  if (!isActive()) return;
  Pulse(rewardIconImage_->object(), 1.25f, 0.3);
  if (state == Claimed) PopIn(*tickIcon_, 0.3);
}

void SingleEventPassRewardUI::OnClaimClicked() {
  // Asks the pass and not the look of the entry, so a second tap on a reward already claimed does
  // nothing.
  if (contains(pass_->ClaimableRewards(), std::pair{threshold_, group_})) pass_->ClaimReward(threshold_, group_);
}

void SingleEventPassRewardUI::OnIconClicked() {
  if (state_ == Claimed) return;
  if (state_ == Surpassed) return OnClaimClicked();
  if (state_ == NotPurchased && pass_->IsOnSale()) return RequestPurchasePopup(*pass_, *canvases_, *screens_);
  // The most final reason wins: a closed event, then a sale that is over, and last the missions
  // still needed, for which the threshold fills the placeholder.
  const char* why = !pass_->IsEventOpen()    ? "Universal UI Table/EV_IsOver"
                    : state_ == NotPurchased ? "Universal UI Table/EP_saleIsOver"
                                             : "Universal UI Table/EP_needsMissions";
  floatingText_->Text().setKey(why, {{"0", toText(threshold_)}});
  floatingText_->Float();
}

// A threshold

void SingleEventPassThresholdUI::Setup(const SingleEventPassThresholdUIData& data, QuorEventPassAccessor& pass) {
  pass_ = &pass;
  threshold_ = data.Threshold;
  thresholdText_->setText(toText(data.Index + 1));
  freeRewardUI_->SetReward(Free, threshold_, pass, data.FreeRewardUIData);
  passRewardUI_->SetReward(Pass, threshold_, pass, data.PassRewardUIData);
  Refresh();
}

void SingleEventPassThresholdUI::OnThresholdSurpassed() {
  // The page marks all reached entries again when it skips, so repeats must not start the
  // animation anew.
  if (std::exchange(isSurpassed_, true)) return;
  Refresh();
  // Fades one image against the other: a share of 0.25 gives the green 0.25 and the tints 0.75. An
  // entry that is not active goes straight to 1.
  auto light = [this](float share) {
    greenThresholdImage_->setAlpha(share);
    thresholdNotSurpassedTints_->setAlpha(1 - share);
  };
  if (!isActive()) return light(1);
  tweenValue(*this, 0, 1, colorAnimDuration_, light);
  Pulse(*number_, 1.35f, 0.35);
}

void SingleEventPassThresholdUI::Refresh() {
  freeRewardUI_->ChangeState(StateOf(Free));
  passRewardUI_->ChangeState(StateOf(Pass));
}

// The order matters. A claimed reward stays claimed, and one of the pass reads as not purchased
// even when its threshold is reached. The rest follows isSurpassed_, so the entry waits for the
// celebration of the page.
ClaimableState SingleEventPassThresholdUI::StateOf(EventPassRewardGroup group) const {
  if (pass_->IsRewardClaimed(threshold_, group)) return Claimed;
  if (group == Pass && !pass_->IsEventPassActive()) return NotPurchased;
  return isSurpassed_ ? Surpassed : NotSurpassed;
}

}  // namespace ladle::world::inline ui
