#include "game/presentation/widgets/money_button.hpp"

#include "engine/ui/button.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/presentation/widgets/floating_text.hpp"

namespace ladle::world::inline ui {

FIELDS(MoneyButton, button_, buttonImage_, availableBackground_, uiUpgradeButtonSpriteForToken_,
       notAvailableBackground_, availableHCBackground_, useInteractable_, isToken_, text_, discountText_,
       discountImage_, moneyIcon_, freeText_, labelText_, hcText_, noInternetText_, hcBadge_, tokenText_,
       tokenUnpurchaseableText_, currencyIcon_, shouldRescaleCurrencyIcon_, cantUseText_)

namespace {

constexpr Colour tooDearInk{1, 0.85f, 0.82f};
constexpr glm::vec3 smallIcon{0.57f, 0.57f, 1};

void Show(const Ref<Object>& object, bool isShown) {
  if (object) object->setActive(isShown);
}

/// Without switching it off in between where it has several roles, since that would lay out all screens anew.
void ShowOnly(const Ref<Object>& shown, std::initializer_list<Ref<Object>> all) {
  for (const Ref<Object>& one : all) Show(one, one == shown);
}

}  // namespace

int DiscountPercent(float priceMultiplier) {
  return int((1 - priceMultiplier) * 100 + 0.001f);  // 0.8 is a little more as a float
}

void MoneyButton::SetPrice(zeph::BigNum amount) {
  if (isToken_) return;
  freeActive_ = amount == zeph::BigNum::Zero;
  Show(freeText_, freeActive_);
  for (auto& priced : {labelText_, moneyIcon_, Ref<Object>(text_->object())}) Show(priced, !freeActive_);
  if (!freeActive_) text_->setText(amount.GetReadableName());
}

void MoneyButton::SetPrice(zeph::BigNum amount, Means means, const std::string& currencyIcon) {
  SetPrice(amount);
  SetCanPurchase(means);
  Show(discountImage_, false);
  if (!currencyIcon_ || currencyIcon.empty()) return;
  if (shouldRescaleCurrencyIcon_)
    currencyIcon_->object().setLocalScale(means.canPurchaseWithHC ? glm::vec3(1) : smallIcon);
  currencyIcon_->setIcon(currencyIcon);
}

void MoneyButton::SetDiscountPrice(zeph::BigNum discountAmount, int discountMultiplier, Means means) {
  if (isToken_) return;
  SetPrice(discountAmount);
  SetCanPurchase(means);
  if (discountText_) discountText_->setKey("Common/percent", {{"0", std::to_string(discountMultiplier)}});
  Show(discountImage_, true);
}

void MoneyButton::SetCanPurchase(Means means) {
  if (useInteractable_) SetInteractable(means.canPurchase);
  bool isAffordable = means.canPurchase || freeActive_, needsGems = !isAffordable && means.canPurchaseWithHC;
  Box::Style usable = isToken_ ? uiUpgradeButtonSpriteForToken_ : availableBackground_;
  buttonImage_->setStyle(isAffordable ? usable : needsGems ? availableHCBackground_ : notAvailableBackground_);
  if (isToken_)
    return ShowOnly(isAffordable ? tokenText_ : tokenUnpurchaseableText_, {tokenText_, tokenUnpurchaseableText_});

  const Ref<Object>& label = isAffordable ? labelText_ : needsGems ? hcText_ : noInternetText_;
  ShowOnly(freeActive_ ? nullptr : label, {labelText_, hcText_, noInternetText_});
  Show(hcBadge_, needsGems);
  text_->setColour(isAffordable ? std::nullopt : std::optional(tooDearInk));
}

void MoneyButton::ActivateCantUseText(const std::string& reason) {
  if (isToken_ || !cantUseText_) return;
  Label& why = cantUseText_->Text();
  if (!cantUseKey_) cantUseKey_ = why.key();
  if (!reason.empty() && reason != "Not Enough Money")
    why.setText(reason);
  else if (!cantUseKey_->empty())
    why.setKey(*cantUseKey_);
  cantUseText_->Float();
}

void MoneyButton::SetInteractable(bool interactable) {
  button_->setInteractable(interactable);
}

Event<>& MoneyButton::Clicked() {
  return button_->clicked();
}

}  // namespace ladle::world::inline ui
