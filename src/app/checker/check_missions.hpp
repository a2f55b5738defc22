#pragma once
#include "app/checker/rules.hpp"
#include "game/data/forward.hpp"

namespace ladle {

/// A world's missions, and the blocks that they have to fit.
struct MissionBlocks {
  const MissionSystemSettings& settings;
  const JsonNode& written;  // the settings
  const EconomicData& economy;
  const VisualData& looks;
  const UniverseData& universe;
};

/// Each can be reached, shown and paid, and each gets its turn.
void checkMissions(Rules& rules, const MissionBlocks& blocks);

}  // namespace ladle
