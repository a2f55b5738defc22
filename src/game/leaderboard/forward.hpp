/*
 * Names the leaderboard's types so that headers can refer to them without including their
 * definitions.
 */
#pragma once

namespace ladle::zeph::inline leaderboard {
struct PlayerScoreInformation;
class QuorLeaderboardManager;
}  // namespace ladle::zeph::inline leaderboard

namespace ladle::world::inline accessors {
class LeaderboardAccessor;
}

namespace ladle::world::inline controllers {
class ILeaderboardController;
}
