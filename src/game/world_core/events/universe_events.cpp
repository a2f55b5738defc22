#include "game/world_core/events/universe_events.hpp"

#include "kernel/class.hpp"

namespace ladle::universe {

CLASS_SPACE("Universe")

FIELDS(RewardAppliedEvent, Reward)
FIELDS(RewardConsumedEvent, Reward)

}  // namespace ladle::universe
