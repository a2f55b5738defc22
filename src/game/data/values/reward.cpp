/*
 * Numbers rewards by the clock and a counter, and sums up their amounts by currency.
 */
#include "game/data/values/reward.hpp"

#include "kernel/clock.hpp"

namespace ladle::inline data {

FIELDS(Reward, id, currencyReward)

Reward& Reward::Regenerate(const Clock& clock) {
  static unsigned count = 0;  // tells rewards of one frame apart; never reset
  auto now = static_cast<std::uint64_t>(clock.local().time_since_epoch().count());
  // Folds the upper half of the time into the lower one and adds 0 to 99. At an unchanged time 100
  // calls in a row give different numbers; the next one repeats the first.
  id = static_cast<int>(static_cast<unsigned>(now ^ now >> 32) + count++ % 100);
  return *this;
}

// Writes through the shared record if the currency is present, so 10 and 5 become 15 in every copy
// that shares it. A new currency is added to this reward's list alone.
Reward& Reward::AddCurrency(const CurrencyValue& value) {
  if (auto present = currencyReward.Find(value.Identifier()))
    *present = *present + value;
  else
    currencyReward.Add(value);
  return *this;
}

}  // namespace ladle::inline data
