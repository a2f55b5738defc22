/*
 * Defines the console operation "fly", which adds an amount to a currency and queues a flight for
 * it. A currency that the economy does not accept is not paid, but its flight is queued all the
 * same.
 */
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/world_core/console/game_console.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world {
namespace {

/// Pays, and shows it as a claim would.
void Fly(Container& world, GameConsole::Words& words) {
  std::string currency = words.Text("CURRENCY");
  zeph::BigNum amount = words.Amount("AMOUNT");
  auto& economy = world.get<EconomyContextAccessor>();
  if (economy.IsCurrencyIdentifierValid(currency)) economy.Get(currency).AddCurrency(amount);
  world.get<SingleFlightManager>().QueueFlight(currency, amount);
}

const GameConsole::Operations operations{{"fly", "CURRENCY AMOUNT", Fly}};

}  // namespace
}  // namespace ladle::world
