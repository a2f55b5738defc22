#pragma once
#include <string>

#include "foundation/numbers/big_num.hpp"
#include "game/data/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

class CashierAccessor final {
 public:
  INJECTED(CashierAccessor, (const EconomicData& economicData));
  int TipPercentage() const;
  zeph::BigNum MaxTipAmount() const;
  const std::string& MaxTipIdentifier() const;

 private:
  const TipBoxData& data_;
};

}  // namespace ladle::world::inline accessors
