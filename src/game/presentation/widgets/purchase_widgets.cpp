#include "game/presentation/widgets/purchase_widgets.hpp"

#include <cmath>

#include <glm/common.hpp>

#include "engine/motion/object_tweens.hpp"
#include "engine/paint/markup.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/economy/accessors/product_accessor.hpp"

namespace ladle::world::inline ui {

FIELDS(UnlockButton, costText_)
FIELDS(PrerequisiteUI, icon_, tick_, cross_)
FIELDS(RecipeCurrencyRewardElement, currencyAmount_)
FIELDS(PurchaseLoadingUI, spineUIController_)
FIELDS(ProgressBarClaimTweenHandler, claimText_, highlightStart_, highlightEnd_, highlight_, claimTextScaleAmount_,
       claimTextScaleDuration_, highlightAnimDuration_, claimTextScaleEase_, highlightMoveEase_, highlightFadeEase_)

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
    costText_->setText(iconTag(offer.currencyName) + " " + offer.cost.GetReadableName());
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
  sweeping_.kill();
  swelling_.kill();
  claimText_->setLocalScale({1, 1, 1});
  Sweep(0);
}

void ProgressBarClaimTweenHandler::AnimateHighlights() {
  ClearHighlightAnim();
  sweeping_ = tweenValue(*this, 0, 1, highlightAnimDuration_, [this](float round) { Sweep(round); });
  sweeping_.ease(Ease::Linear).loops(Tween::forever);
  swelling_ = scaleTo(*claimText_, {claimTextScaleAmount_, claimTextScaleAmount_, 1}, claimTextScaleDuration_);
  swelling_.ease(claimTextScaleEase_).loops(Tween::forever, Repeat::BackAndForth);
}

/// It is brightest halfway.
void ProgressBarClaimTweenHandler::Sweep(float round) {
  constexpr float brightest = 0.8f;
  highlight_->setAlpha(brightest * ease(highlightFadeEase_, 1 - std::abs(1 - 2 * round)));
  need<Rectangle>(highlight_->object())
      .setAnchor(glm::mix(highlightStart_->anchorMin(), highlightEnd_->anchorMin(), ease(highlightMoveEase_, round)));
}

}  // namespace ladle::world::inline ui
