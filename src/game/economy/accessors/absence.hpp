#pragma once
#include "game/world_core/forward.hpp"
#include "kernel/clock.hpp"

/// How long the player was not in this world.
namespace ladle::world {

/// On the clock's steady time: now, if he was never here before.
Utc LastLogOut(const universe::IWorldManager& world, const Clock& clock);
/// Negative when the device's clock was set back between two starts of the game.
float HoursBetween(Utc from, Utc to);

}  // namespace ladle::world
