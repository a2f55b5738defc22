#pragma once
#include "game/world_core/forward.hpp"
#include "kernel/clock.hpp"

/// How long the player was not in this world.
namespace ladle::world {

/// Now, if he was never here before.
Utc LastLogOut(const universe::IWorldManager& world, const Clock& clock);
/// Negative when the device's clock was set back.
float HoursBetween(Utc from, Utc to);

}  // namespace ladle::world
