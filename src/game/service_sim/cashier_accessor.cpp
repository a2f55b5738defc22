#include "game/service_sim/cashier_accessor.hpp"

#include "game/data/economic_data.hpp"

namespace ladle::world {

CashierAccessor::CashierAccessor(const EconomicData& economicData) : data_(economicData.tipBoxData) {}

int CashierAccessor::TipPercentage() const {
  return data_.tipPercentage;
}
zeph::BigNum CashierAccessor::MaxTipAmount() const {
  return data_.maxTip.Amount();
}
const std::string& CashierAccessor::MaxTipIdentifier() const {
  return data_.maxTip.Identifier();
}

}  // namespace ladle::world
