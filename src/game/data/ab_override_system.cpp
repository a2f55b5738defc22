/*
 * Names the three fields by which an ActiveTest is described.
 */
#include "game/data/ab_override_system.hpp"

namespace ladle::inline data {

FIELDS(ActiveTest, testIdentifier, targetedWorld, overrides)

}  // namespace ladle::inline data
