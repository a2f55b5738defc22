#include "game/presentation/widgets/rewarded_ad_button.hpp"

#include "engine/device/device.hpp"
#include "engine/motion/animator.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/presentation/widgets/floating_text.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::world::inline ui {

FIELDS(RewardedAdButton, availableBackground_, loadingBackground_, noInternetBackground_, backgroundImage_,
       loadingVideoState_, videoText_, button_, floatingText_, localizationTableName_, noInternetKey_, loadingKey_)
METHODS(RewardedAdButton, OnButtonClicked, NoInternetFloat, LoadingFloat)
FIELDS(RewardedAdLoadingVideoState, loadingAnimator_)

using enum RewardedAdButton::RewardedAdButtonState;

void RewardedAdButton::created() {
  listening_ = adManager_->RegisterForRewardedVideoReadyEvent([this] { ChangeAdButton(); });
}

void RewardedAdButton::ChangeAdButton() {
  state_ = adManager_->IsRewardedReady() ? Available : device_->isOnline() ? Loading : NoInternet;
  backgroundImage_->setStyle(state_ == Available ? availableBackground_
                             : state_ == Loading ? loadingBackground_
                                                 : noInternetBackground_);
  const bool isComing = state_ == Loading && !adManager_->IsMaxRewardedWatched();
  videoText_->setActive(!isComing);
  loadingVideoState_->setActive(isComing);
  button_->setInteractable(true);
  object().setActive(true);
}

void RewardedAdButton::OnButtonClicked() {
  if (state_ == Loading && adManager_->IsMaxRewardedWatched()) return ActivateFloatingText("CUI_NoMoreVideos");
  if (state_ == Loading) return LoadingFloat();
  if (state_ == NoInternet) return NoInternetFloat();
  Ref<RewardedAdButton> self = this;
  rewardedAdClicked_();
  if (self && isActive()) ChangeAdButton();
}

void RewardedAdButton::ActivateFloatingText(const std::string& key) {
  floatingText_->Text().setKey(localizationTableName_ + "/" + key);
  floatingText_->Float();
}

void RewardedAdLoadingVideoState::enabled() {
  loadingAnimator_->resetTrigger("IDLE");
  loadingAnimator_->setTrigger("LOAD");
}

void RewardedAdLoadingVideoState::disabled() {
  if (loadingAnimator_) loadingAnimator_->setTrigger("IDLE");
}

}  // namespace ladle::world::inline ui
