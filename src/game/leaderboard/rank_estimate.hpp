#pragma once
#include <span>

#include "game/leaderboard/players_list.hpp"

namespace ladle::zeph::inline leaderboard {

/// Of a player who is far below a full list.
constexpr int LowestRank = 9999;

/// Where a score stands among those of a list; an equal one ranks above. Who was inside the list before only moves up.
/// Below a full list the ranks are spread evenly over the scores. `previous` is 0 where none is known.
int EstimateRank(std::span<const PlayerScoreInformation> list, int score, int previous);

}  // namespace ladle::zeph::inline leaderboard
