#include "game/presentation/cells/hc_spend_ui.hpp"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/paint/markup.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/economy/unlocks/unlock_timer_accessors.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/cells/disableable_button.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/closing_world.hpp"
#include "kernel/class.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS(HCSpendUI, dialog_, bubble_, closeButton_, hcAmountText_, neededSCText_, infoText_, buyButton_,
       infoStringUnlock_, infoStringUpgrade_, closeTime_, closeAnimTime_)
METHODS(HCSpendUI, SpendHC, CloseUI)

int CalculateHCAmount(const HCPurchase& purchase, zeph::BigNum balance, std::span<const int> coefficients) {
  zeph::BigNum price = purchase.value.Amount(), missing = price - balance;  // with the larger of their exponents
  int coefficient = 0;
  if (purchase.constHC)
    coefficient = purchase.constHC->ToInt();
  else if (!coefficients.empty())
    coefficient = coefficients[std::min<std::size_t>((std::max(missing.Exp(), 1u) - 1) / 3, coefficients.size() - 1)];
  const double gems = missing > 0 ? std::ceil((missing / price).ToFloat() * float(coefficient)) : 0;
  return int(std::clamp<double>(gems, 0, std::numeric_limits<int>::max()));
}

void HCSpendUI::SetUp(HCPurchase purchase) {
  bool isUnlock = purchase.spendType == HCSpendType::Unlock;
  zeph::BigNum balance = economy_->Get(purchase.value.Identifier()).CurrentAmount();
  int gems =
      CalculateHCAmount(purchase, balance, isUnlock ? prices_->UnlockCoefficients() : prices_->UpgradeCoefficients());
  currentSCAmount_ = {currencies_->GetDefinedCurrency(DefinedCurrency::SoftCurrency), balance};
  currentHCAmount_ = {currencies_->GetDefinedCurrency(DefinedCurrency::HardCurrency), gems};
  spend_ = std::move(purchase.spend);
  position_ = purchase.position;

  infoText_->setKey(isUnlock ? infoStringUnlock_ : infoStringUpgrade_);
  neededSCText_->setText(std::max(purchase.value.Amount() - balance, zeph::BigNum::Zero).GetReadableName());
  ShowPrice();

  isOpen_ = true;
  PointAt(purchase.position);
  closeButton_->setActive(true);
  PopIn(dialog_->object());
  std::exchange(staying_, {}).cancel();
  CloseLater(staying_.token()).forget();
}

void HCSpendUI::ShowPrice() {
  if (IsTooLate())
    hcAmountText_->setKey("Universal UI Table/DF_ClosesSoon");
  else
    hcAmountText_->setText(iconTag(economy_->Get(currentHCAmount_.Identifier()).IconAddress()) + " " +
                           currentHCAmount_.Amount().GetReadableName());
  buyButton_->SetVisualsEnabled(!IsTooLate() && prices_->CanAffordPurchase(currentHCAmount_));
}

bool HCSpendUI::IsTooLate() const {
  return world_ && world_->IsClosing();
}

/// Below the button, or above it where there is no room, and never over the screen's edge. It grows out of its tip.
void HCSpendUI::PointAt(const Object* position) {
  constexpr float margin = 48, tail = 30;
  Rect room = need<Rectangle>(object()).rect();
  const Rectangle* pressed = position ? Rectangle::of(*position) : nullptr;
  Rect button = pressed ? pressed->rectIn(object()) : Rect{room.middle(), {0, 0}};
  glm::vec2 size = dialog_->size();
  bool isBelow = button.corner.y - tail - size.y >= room.corner.y + margin / 2;
  float reach = std::max((room.size.x - size.x) / 2 - margin, 0.f);
  float middle = std::clamp(button.middle().x, room.middle().x - reach, room.middle().x + reach);
  float tip = std::clamp(button.middle().x - middle, -size.x / 2 + 70, size.x / 2 - 70);
  dialog_->setPivot({0.5f + tip / size.x, isBelow ? 1 : 0});
  dialog_->setAnchoredPosition(
      {middle + tip, isBelow ? button.corner.y - tail : button.corner.y + button.size.y + tail});
  bubble_->object().setLocalEuler({0, 0, isBelow ? 180 : 0});
  bubble_->setTip(isBelow ? -tip : tip);
}

void HCSpendUI::SpendHC() {
  if (!isOpen_) return;  // the second of two taps
  if (IsTooLate()) return ShowPrice();
  CloseUI();
  CurrencyValue coins = currentSCAmount_, gems = currentHCAmount_;
  if (prices_->CanAffordPurchase(gems)) {
    if (auto spend = spend_) spend(coins, gems);  // copies, since it may set the dialog up anew
    return;
  }
  requestClose_();
  canvases_->RequestCanvas(screens_->ShopUIIdentifier(),
                           ShopUIData{"Footer", gems.Identifier(), OpenTrigger::InstantUpgrade});
}

void HCSpendUI::CloseUI() {
  if (!std::exchange(isOpen_, false)) return;
  staying_.cancel();
  if (!dialog_ || !closeButton_) return;  // its screen is ending
  // What lies behind stays covered until it has gone.
  PopOut(dialog_->object(), closeAnimTime_).onKill([this] {
    if (closeButton_) closeButton_->setActive(isOpen_);
  });
}

void HCSpendUI::CloseCommonUI(const Object& position) {
  if (position_ == &position) CloseUI();
}

Task<> HCSpendUI::CloseLater(CancelToken token) {
  if (co_await seconds(closeTime_, token).quietly()) CloseUI();
}

}  // namespace ladle::world::inline ui
