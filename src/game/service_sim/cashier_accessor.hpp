#pragma once
#include <string>

#include "foundation/numbers/big_num.hpp"
#include "game/data/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

inline namespace controllers {

/// Keeps the tips in the save until the player takes them, so that no journey and no pause costs him any.
class TipJarController final {
 public:
  INJECTED(TipJarController, (PersistentStateData & state));
  const CurrencyValue& Tips() const { return tips_; }
  void SetTips(CurrencyValue tips);

 private:
  CurrencyValue& tips_;
};

}  // namespace controllers

inline namespace accessors {

class CashierAccessor final {
 public:
  INJECTED(CashierAccessor, (const EconomicData& economicData, TipJarController& jar));
  int TipPercentage() const;
  zeph::BigNum MaxTipAmount() const;
  const std::string& MaxTipIdentifier() const;

  zeph::BigNum TotalTip() const;
  void SetTotalTip(zeph::BigNum amount);

 private:
  const TipBoxData& data_;
  TipJarController& jar_;
};

}  // namespace accessors

}  // namespace ladle::world
