#pragma once
#include "game/data/forward.hpp"

namespace ladle::versions {

/// Whoever publishes a release may slip, in a single name. Saves are measured by the content: what that no longer has,
/// they lose for good. So each block is judged before anybody gets it, and one that lacks what no restaurant can be
/// without counts as not having come. Then the release is passed over as a whole. Throws std::runtime_error with the
/// names of what is missing.
void Judge(const UniverseData& data);
void Judge(const PersistentUniverseStateData& data);
void Judge(const EconomicData& data);
void Judge(const VisualData& data);
void Judge(const MissionData& data);
void Judge(const PersistentStateData& data);

/// Each block may be whole, and still not know what another one speaks of. Asked before a release is taken, for the
/// restaurant in which the player starts, and before each other one is entered, as that brings his save to the release.
bool FitTogether(const UniverseData& data, const PersistentUniverseStateData& initial);
bool FitTogether(const EconomicData& economy, const VisualData& looks, const PersistentStateData& initial);

}  // namespace ladle::versions
