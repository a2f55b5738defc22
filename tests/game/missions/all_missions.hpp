#pragma once

namespace ladle {

/// What every world's missions come to. Whoever adds one to a world adds one to all, and changes this.
constexpr int allMissions = 30, allStars = 57;

}  // namespace ladle
