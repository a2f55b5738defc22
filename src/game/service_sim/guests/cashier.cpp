#include "game/service_sim/guests/cashier.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/audio/zeph_audio_source.hpp"
#include "game/agents/animator_manager.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/world_core/economy_accessor.hpp"

namespace ladle::world {

FIELDS_OF(Cashier, ClickableMono, animatorManager_, cashierText_, tipSign_, confettiExplosion_, cashDeskTransform_,
          tipCollectAudioSource_)

void Cashier::Inject(EconomyContextAccessor& economy, RecipeContextAccessor& recipes, CashierAccessor& tips,
                     IRemoteConfig* config) {
  economy_ = &economy;
  recipes_ = &recipes;
  tips_ = &tips;
  config_ = config;
}

void Cashier::started() {
  if (confettiExplosion_) confettiExplosion_->setActive(false);
  isTipLimited_ = config_ && config_->value("limit_tip").truth();
  UpdateText();
}

void Cashier::CashOrder(const FoodList& boughtFoods) {
  for (auto& food : boughtFoods)
    if (food) Cash(recipes_->Get(food->Identifier).GetFinalOrderPriceWithBoosts(VipPrice::No).Abs(), 1);
  UpdateText();
}

void Cashier::VIPCashOrder(const FoodList& boughtFoods, bool doublePriceForSoloVIP) {
  float times = doublePriceForSoloVIP ? 2 : 1;
  for (auto& food : boughtFoods)
    if (food) Cash(recipes_->Get(food->Identifier).GetFinalOrderPriceWithBoosts(VipPrice::Yes).Abs(), times);
  UpdateText();
}

void Cashier::Cash(const CurrencyValue& price, float times) {
  economy_->Get(price.Identifier()).AddCurrency(price.Amount() * times);
  const zeph::BigNum before = TotalTip(), limit = tips_->MaxTipAmount();
  const zeph::BigNum tip = price.Amount() * double(tips_->TipPercentage()) / zeph::BigNum::parse("100");
  if (!isTipLimited_ || before + tip <= limit)
    tips_->SetTotalTip(before + tip);
  else if (before < limit)  // what is in the jar already stays there
    tips_->SetTotalTip(limit);
}

void Cashier::OnObjectClicked() {
  const zeph::BigNum tips = TotalTip();
  if (!(tips > zeph::BigNum())) return;
  if (animatorManager_) {
    animatorManager_->SetTrigger("Checkout");
    animatorManager_->ResetLastTrigger();  // she has no other, and thanks every time
  }
  tips_->SetTotalTip({});
  economy_->Get(tips_->MaxTipIdentifier()).AddCurrency(tips.Abs());
  if (confettiExplosion_) {
    confettiExplosion_->setActive(false);
    confettiExplosion_->setActive(true);
  }
  punch_.complete();
  if (cashDeskTransform_) punch_ = punchScale(*cashDeskTransform_, glm::vec3(0.07f), 0.6);
  UpdateText();
  if (tipCollectAudioSource_) tipCollectAudioSource_->Play().forget();
}

void Cashier::UpdateText() {
  if (tipSign_) tipSign_->setActive(TotalTip() > zeph::BigNum());
  if (cashierText_) cashierText_->setText("<sprite name=Coin> " + TotalTip().GetReadableName());
}

}  // namespace ladle::world
