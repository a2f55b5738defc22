/*
 * Lists the fields by which top lists and their players are read from JSON and written.
 */
#include "game/leaderboard/players_list.hpp"

#include "kernel/class.hpp"

namespace ladle::zeph::inline leaderboard {

CLASS_SPACE("ZephPlugins.ZephLeaderboard")

FIELDS(PlayerScoreInformation, score, name, badges, worldId, picture, flag, cloudId)
FIELDS(PlayersList, saveTime, list)

}  // namespace ladle::zeph::inline leaderboard
