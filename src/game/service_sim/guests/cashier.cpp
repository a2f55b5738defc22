/*
 * Credits the price of each food served and puts a share of it as tip into the jar, which a tap on
 * the desk empties into the player's balance. Both kinds of order go through Cash, which differs
 * only in price and factor. The jar itself lies behind the accessor, so each change of it is
 * followed by UpdateText to bring sign and label in line.
 */
#include "game/service_sim/guests/cashier.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/audio/zeph_audio_source.hpp"
#include "game/agents/animator_manager.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/production/signs/rising_amounts.hpp"
#include "game/world_core/economy_accessor.hpp"

namespace ladle::world {

FIELDS_OF(Cashier, ClickableMono, animatorManager_, cashierText_, tipSign_, confettiExplosion_, cashDeskTransform_,
          amounts_, tipCollectAudioSource_)

void Cashier::started() {
  if (confettiExplosion_) confettiExplosion_->setActive(false);
  // The configuration is optional; without it the tips are not limited.
  isTipLimited_ = config_ && config_->value("limit_tip").truth();
  UpdateText();
}

void Cashier::CashOrder(const FoodList& boughtFoods, const Object* payer) {
  Cash(boughtFoods, VipPrice::No, 1, payer);
}

void Cashier::VIPCashOrder(const FoodList& boughtFoods, bool doublePriceForSoloVIP, const Object& payer) {
  Cash(boughtFoods, VipPrice::Yes, doublePriceForSoloVIP ? 2 : 1, &payer);
}

void Cashier::Cash(const FoodList& foods, VipPrice vipPrice, float times, const Object* payer) {
  zeph::BigNum paid;
  for (auto& food : foods) {
    if (!food) continue;
    const CurrencyValue price = recipes_->Get(food->Identifier).GetFinalOrderPriceWithBoosts(vipPrice).Abs();
    economy_->Get(price.Identifier()).AddCurrency(price.Amount() * times);
    paid = paid + price.Amount() * times;
    // Leaves out the factor: at a price of 50 and 10 percent the tip is 5, also when 100 is paid.
    AddTip(price.Amount() * double(tips_->TipPercentage()) / zeph::BigNum::parse("100"));
  }
  if (payer && amounts_ && paid > zeph::BigNum()) amounts_->Rise(paid, payer->position());
  UpdateText();
}

void Cashier::AddTip(zeph::BigNum tip) {
  const zeph::BigNum before = TotalTip(), limit = tips_->MaxTipAmount();
  // With a limit of 100, a jar of 95 and a tip of 10 end at 100. A jar already at 120 stays there
  // and takes no more.
  if (!isTipLimited_ || before + tip <= limit)
    tips_->SetTotalTip(before + tip);
  else if (before < limit)  // what is in the jar already stays there
    tips_->SetTotalTip(limit);
}

void Cashier::OnObjectClicked() {
  // Taken as a copy before the jar is emptied, as the credit, the flight and the rising amount all
  // need it.
  const zeph::BigNum tips = TotalTip();
  if (!(tips > zeph::BigNum())) return;
  if (animatorManager_) {
    animatorManager_->SetTrigger("Checkout");
    animatorManager_->ResetLastTrigger();  // she has no other, and thanks every time
  }
  tips_->SetTotalTip({});
  economy_->Get(tips_->MaxTipIdentifier()).AddCurrency(tips.Abs());
  if (tipSign_) {
    flights_->QueueFlight(tips_->MaxTipIdentifier(), tips.Abs(), tipSign_->getBelow<Rectangle>());
    if (amounts_) amounts_->Rise(tips.Abs(), tipSign_->position());
  }
  if (confettiExplosion_) {
    // Off and on again, so that the effect starts afresh even if it is still active from the last
    // tap.
    confettiExplosion_->setActive(false);
    confettiExplosion_->setActive(true);
  }
  // Brings the desk back to its full scale first, so that quick taps don't add up.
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
