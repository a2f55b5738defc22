/*
 * Gives access to the tip jar and its settings: the accessor reads percentage and limit from the
 * economic data and passes amounts on to the controller, which writes them into the persistent
 * state.
 */
#include "game/service_sim/cashier_accessor.hpp"

#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"

namespace ladle::world {

// A reference into the state and no copy, so SetTips changes what is saved.
TipJarController::TipJarController(PersistentStateData& state) : tips_(state.tipJar) {}

void TipJarController::SetTips(CurrencyValue tips) {
  tips_ = std::move(tips);
}

CashierAccessor::CashierAccessor(const EconomicData& economicData, TipJarController& jar)
    : data_(economicData.tipBoxData), jar_(jar) {}

int CashierAccessor::TipPercentage() const {
  return data_.tipPercentage;
}
zeph::BigNum CashierAccessor::MaxTipAmount() const {
  return data_.maxTip.Amount();
}
const std::string& CashierAccessor::MaxTipIdentifier() const {
  return data_.maxTip.Identifier();
}

zeph::BigNum CashierAccessor::TotalTip() const {
  return jar_.Tips().Amount();
}
void CashierAccessor::SetTotalTip(zeph::BigNum amount) {
  // The jar takes the currency of the limit, so amount and limit can be compared directly.
  jar_.SetTips({MaxTipIdentifier(), amount});
}

}  // namespace ladle::world
