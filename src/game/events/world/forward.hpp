/*
 * Declares the event world systems for headers that need only their names.
 */
#pragma once
#include "game/events/world/state/forward.hpp"

namespace ladle::world::inline systems {
class EventWorldActivationSystem;
class EventWorldBundleEnsurerSystem;
struct EventWorldTriggerData;
}  // namespace ladle::world::inline systems
