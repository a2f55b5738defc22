/*
 * Names the class space of the universe and lists the fields of its events. Those of a change of
 * world are declared in world_change_events.hpp but listed here too.
 */
#include "game/world_core/events/universe_events.hpp"

#include "game/world_core/events/world_change_events.hpp"
#include "kernel/class.hpp"

namespace ladle::universe {

// Sets these classes apart from those of a world, whose spaces begin with "World.BixWorld". Three
// events below are DESCRIBED without members and so have empty lists.
CLASS_SPACE("Universe")

FIELDS(WorldSessionLoadedEvent, Identifier)
FIELDS(FirstWorldOfSessionLoadedEvent, Identifier)
FIELDS(WorldActiveStateChangedEvent)
FIELDS(WorldSessionUnloadedEvent)
FIELDS(WorldSwitchRequested, WorldIdentifier, ClosedWorldIdentifier)
FIELDS(WorldChangeStarted, UserInformation, FakeSetup, WorldIdentifier)
FIELDS(WorldChangeProgressEvent, Progress, State)
FIELDS(RewardQueuedEvent, Reward)
FIELDS(RewardAppliedEvent, Reward)
FIELDS(RewardConsumedEvent, Reward)
FIELDS(InitialVersionSet, InitialVersion)
FIELDS(RankChangedEvent, previousRank, globalRank)
FIELDS(NativeUserReviewOpenedSuccessfully)
FIELDS(PacksBundleDownloadEvent, Result, DownloadTime, AssetName, WorldIdentifier)
FIELDS(SessionStartedEvent, EventName, LoginType)
FIELDS(UserReviewSentEvent, EventName, Review, Rating)
FIELDS(UserTriedToOpenDebugCanvas, EventName, Successful)

}  // namespace ladle::universe
