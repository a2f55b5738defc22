#include "game/presentation/hud/economy_view_ui.hpp"

#include <algorithm>

#include "engine/scene/object.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/logging/logger.hpp"
#include "game/presentation/panels/openable_ui_element.hpp"
#include "game/presentation/panels/shop_info_box.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/flight_over_target_animator.hpp"
#include "kernel/class.hpp"

namespace ladle::world::inline ui {

FIELDS(EconomyViewUI, currencyIdentifier_, currencyText_, infoBox_)
METHODS(EconomyViewUI, ShowInfoBox)

/// No counter shows a third of a gem. Of large amounts one does not see the last digits.
static zeph::BigNum Whole(zeph::BigNum amount) {
  return amount < 1'000'000 ? zeph::BigNum((amount + 0.5).ToInt()) : amount;
}

void EconomyViewUI::enabled() {
  if (!economy_->IsCurrencyIdentifierValid(currencyIdentifier_))
    return logger_->E("{0} was invalid!", {currencyIdentifier_});
  balance_ = &economy_->Get(currencyIdentifier_);
  if (auto* target = object().get<IFlightOverTargetAnimator>()) {
    listening_ += target->FlightStartEvent().add(this, &EconomyViewUI::SetSimulatedAmount);
    listening_ += target->FlightOverEvent().add(this, &EconomyViewUI::ChangeSimulatedAmount);
  }
  listening_ += balance_->RegisterToDataChange([this](auto&) { Refresh(); });
}

/// On a closed screen it costs nothing, and landings that it misses hold nothing back.
void EconomyViewUI::disabled() {
  listening_.clear();
  flightRemaining_ = 0;
}

void EconomyViewUI::ShowInfoBox() {
  if (infoBox_) infoBox_->Open();
}

void EconomyViewUI::SetSimulatedAmount(zeph::BigNum amount, int flightAmount) {
  if (auto* element = object().get<OpenableUIElement>(); element && flightAmount > 0) element->Peek();
  flightRemaining_ = std::max(flightAmount, 0);
  share_ = amount.Divide(double(flightAmount));
  Refresh();
}

void EconomyViewUI::ChangeSimulatedAmount() {
  flightRemaining_ = std::max(flightRemaining_ - 1, 0);
  Refresh();
}

void EconomyViewUI::Refresh() {
  if (!balance_) return;
  zeph::BigNum toCome = balance_->HeldBack();
  if (flightRemaining_ > 0) toCome += Whole(share_ * double(flightRemaining_));
  // He may spend what has not landed yet.
  currencyText_->setText(std::max(balance_->CurrentAmount() - toCome, zeph::BigNum::Zero).GetReadableName());
}

}  // namespace ladle::world::inline ui
