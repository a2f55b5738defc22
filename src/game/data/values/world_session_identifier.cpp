/*
 * Lists the two texts of a session's identifier for its description.
 */
#include "game/data/values/world_session_identifier.hpp"

namespace ladle::inline data {

FIELDS(WorldSessionIdentifier, worldIdentifier, userIdentifier)

}  // namespace ladle::inline data
