#pragma once

// The classes of the missions, for headers that only name them.

namespace ladle::zeph::inline mission {
class MissionManager;
}

namespace ladle::world::inline accessors {
class MissionAccessor;
class MissionContextAccessor;
class MissionGroupAccessor;
class MissionGroupContextAccessor;
class MissionSystemAccessor;
class UnclaimedMissionsAccessor;
}  // namespace ladle::world::inline accessors

namespace ladle::world::inline controllers {
class MissionController;
class MissionGroupController;
class MissionRepairController;
class QuorMissionController;
}  // namespace ladle::world::inline controllers

namespace ladle::world::inline missions {
class MissionGoToSystem;
class MissionIdentifier;
class QuorMissionBase;
}  // namespace ladle::world::inline missions
