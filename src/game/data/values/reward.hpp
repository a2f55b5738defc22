#pragma once
#include "game/data/values/currency_value.hpp"
#include "game/data/values/records.hpp"
#include "kernel/forward.hpp"

namespace ladle::inline data {

/// What the player is given, known by its number. Copies share their amounts: what AddCurrency() adds to a currency
/// that was there already shows in all of them.
struct Reward {
  int id = 0;
  CommonRecords<CurrencyValue> currencyReward;
  int Identifier() const { return id; }

  /// Gives it a new number, so that it can be told from others that were made of the same data. Call it before handing
  /// a reward out. Numbers of rewards from earlier runs may come again.
  Reward& Regenerate(const Clock& clock);
  Reward& AddCurrency(const CurrencyValue& value);

  DESCRIBED(Reward);
};

}  // namespace ladle::inline data
