/*
 * Declares the event world types by name, for headers that need no more than references or
 * pointers to them. The enums have int underneath, as their definitions must too.
 */
#pragma once

namespace ladle::inline data {
enum class EventWorldState;
}

namespace ladle::world::inline accessors {
class EventWorldAccessor;
class EventWorldContextAccessor;
class QuorEventPassAccessor;
class QuorEventPassContextAccessor;
}  // namespace ladle::world::inline accessors

namespace ladle::world::inline controllers {
class IEventWorldController;
class IEventWorldPassController;
}  // namespace ladle::world::inline controllers

namespace ladle::world::inline events {
enum class EventPassRewardGroup;
}
