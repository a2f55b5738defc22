#pragma once
#include <string>

#include "game/data/forward.hpp"

/// The line of restaurants through which the player works his way. The worlds of events stand outside it, be they in
/// the universe's list or not.
namespace ladle::world {

bool IsEventWorld(const UniverseData& universe, const std::string& world);
/// None after the last, and for a world outside the line.
const WorldInfo* WorldAfter(const UniverseData& universe, const std::string& world);
/// Enough missions of this world are done for the one after it.
bool IsNextWorldEarned(const MissionData& missions, const PersistentStateData& state);

/// Whether the player has opened it. His first restaurant is open from the start.
bool IsOpened(const std::string& world, const PersistentStateData& state, const PersistentUniverseStateData& universe);

/// The key of its name, for labels and their arguments.
std::string WorldNameKey(const WorldInfo& world);

}  // namespace ladle::world
