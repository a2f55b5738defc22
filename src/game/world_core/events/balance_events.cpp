/*
 * Lists the fields of the balance, stock, level and boost events, one FIELDS line for each
 * DESCRIBED in the header. The two events there without fields have neither.
 */
#include "game/world_core/events/balance_events.hpp"

namespace ladle::world {

FIELDS(CurrencyChangedEvent, CurrencyIdentifier, PreviousAmount, CurrentAmount)
FIELDS(AccumulatedTruckIncomeChangedEvent, PreviousAmount, CurrentAmount)
FIELDS(StockChangedEvent, ProductIdentifier, PreviousAmount, CurrentAmount)
FIELDS(BoostedStockChangedEvent, ProductIdentifier, PreviousAmount, CurrentAmount)
FIELDS(LevelUpEvent, PreviousLevel, CurrentLevel)
FIELDS(LevelUpClaimEvent, PreviousLevel, CurrentLevel)
FIELDS(StarLevelUpEvent, PreviousLevel, CurrentLevel)
FIELDS(RevenueBoostRemainingTimeChangedEvent, RemainingTime)

}  // namespace ladle::world
