#include "game/presentation/widgets/purchase_widgets.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/image_view.hpp"
#include "engine/ui/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/economy/accessors/product_accessor.hpp"

namespace ladle::world::inline ui {

FIELDS(UnlockButton, costText_)
FIELDS(PrerequisiteUI, icon_, tick_, cross_)
FIELDS(RecipeCurrencyRewardElement, currencyAmount_)
FIELDS(PurchaseLoadingUI, spineUIController_)
FIELDS(ProgressBarClaimTweenHandler, claimText_, highlightStart_, highlightEnd_, highlight_, claimTextScaleAmount_,
       claimTextScaleDuration_, highlightAnimDuration_, claimTextScaleEase_, highlightMoveEase_, highlightFadeEase_)

std::string CostText(const CurrencyValue& cost) {
  return cost.Amount().ToString() + "-" + cost.Identifier();
}

void UnlockButton::created() {
  listening_ = Ref(object().get<Button>())->clicked().add([this] {
    if (buttonState_ == UnlockButtonState::NeedSetup) throw std::out_of_range("The unlock button is not set up");
    buttonState_ == UnlockButtonState::Available ? available_() : noMoney_();
  });
}

void UnlockButton::Initialize(Box::Style available, Box::Style noMoney, std::string hcIdentifier) {
  availableStyle_ = available;
  noMoneyStyle_ = noMoney;
  hcIdentifier_ = std::move(hcIdentifier);
}

void UnlockButton::Setup(const UnlockOffer& offer) {
  if (offer.cost == zeph::BigNum::Zero)
    costText_->setKey("Common/free");
  else
    costText_->setText("<sprite name=" + offer.currencyName + "> " + offer.cost.GetReadableName());
  bool isTooDear = offer.budget < offer.cost || offer.overrideAsNotUnlockable;
  Ref(object().get<Box>())->setStyle(isTooDear ? noMoneyStyle_ : availableStyle_);
  Ref(object().get<Button>())->setInteractable(!isTooDear || offer.currencyIdentifier != hcIdentifier_);
  UpdateButtonState(isTooDear ? UnlockButtonState::NoMoney : UnlockButtonState::Available);
}

void UnlockButton::UpdateButtonState(UnlockButtonState state) {
  buttonState_ = state;
  object().setActive(state != UnlockButtonState::NeedSetup);
}

void PrerequisiteUI::Activate(const ProductAccessor& accessor) {
  if (std::exchange(activated_, true)) return;
  icon_->SetIcon(accessor.IconAddress());
  object().setActive(true);
  tick_->setActive(accessor.IsUnlocked());
  cross_->setActive(!accessor.IsUnlocked());
}

void PrerequisiteUI::Deactivate() {
  if (std::exchange(activated_, false)) object().setActive(false);
}

void RecipeCurrencyRewardElement::Activate(const CurrencyValue& rewardAmount) {
  currencyAmount_->setText("+" + rewardAmount.ToString());
  object().setActive(true);
  activated_ = true;
}

void RecipeCurrencyRewardElement::Deactivate() {
  if (std::exchange(activated_, false)) object().setActive(false);
}

void PurchaseLoadingUI::enabled() {
  if (spineUIController_) spineUIController_->StartAnimation();
}

void PurchaseLoadingUI::disabled() {
  if (spineUIController_) spineUIController_->StopAnimation();
}

void ProgressBarClaimTweenHandler::ClearHighlightAnim() {
  for (Tween& tween : std::exchange(running_, {})) tween.kill();
  claimText_->setLocalScale({1, 1, 1});
  highlight_->object().setLocalPosition(highlightStart_->localPosition());
  highlight_->setTint({1, 1, 1, 0});
}

void ProgressBarClaimTweenHandler::AnimateHighlights() {
  ClearHighlightAnim();
  auto fade = [this](float alpha) { highlight_->setTint({1, 1, 1, alpha}); };
  running_ = {moveLocalTo(highlight_->object(), highlightEnd_->localPosition(), highlightAnimDuration_)
                  .ease(highlightMoveEase_)
                  .loops(Tween::forever),
              tweenValue(*this, 0, 0.8f, highlightAnimDuration_ / 2, fade)
                  .ease(highlightFadeEase_)
                  .loops(Tween::forever, Repeat::BackAndForth),
              scaleTo(*claimText_, glm::vec3(claimTextScaleAmount_), claimTextScaleDuration_)
                  .ease(claimTextScaleEase_)
                  .loops(Tween::forever, Repeat::BackAndForth)};
}

}  // namespace ladle::world::inline ui
