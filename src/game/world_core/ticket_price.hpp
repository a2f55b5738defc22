#pragma once
#include "game/data/values/currency_value.hpp"
#include "game/world_core/economy_accessor.hpp"

namespace ladle::world {

/// What the player pays wherever a ticket can stand for an advertisement.
inline CurrencyValue TicketPrice(const CurrencyDefinitionAccessor& currencies) {
  return {currencies.GetDefinedCurrency(DefinedCurrency::GeneralBoostCurrency), 1};
}

}  // namespace ladle::world
