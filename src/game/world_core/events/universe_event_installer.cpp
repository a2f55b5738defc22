/*
 * Makes the universe's signals known to the container's signal bus, those of a change of world
 * included. Each is declared as Optional, since it may be fired with nobody listening. The same
 * seventeen events have their fields listed in universe_events.cpp, so a new one needs a line in
 * both places.
 */
#include "game/world_core/events/universe_event_installer.hpp"

#include "game/world_core/events/universe_events.hpp"
#include "game/world_core/events/world_change_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::universe {

void UniverseEventInstaller::Install(Container& container) {
  // Held by reference, so the declarations land on the container's own bus and not on a copy that
  // ends with this method.
  SignalBus& signals = container.signals();
  signals.declare<WorldSessionLoadedEvent>(Audience::Optional);
  signals.declare<FirstWorldOfSessionLoadedEvent>(Audience::Optional);
  signals.declare<WorldActiveStateChangedEvent>(Audience::Optional);
  signals.declare<WorldSessionUnloadedEvent>(Audience::Optional);
  signals.declare<WorldSwitchRequested>(Audience::Optional);
  signals.declare<WorldChangeStarted>(Audience::Optional);
  signals.declare<WorldChangeProgressEvent>(Audience::Optional);
  signals.declare<RewardQueuedEvent>(Audience::Optional);
  signals.declare<RewardAppliedEvent>(Audience::Optional);
  signals.declare<RewardConsumedEvent>(Audience::Optional);
  signals.declare<InitialVersionSet>(Audience::Optional);
  signals.declare<RankChangedEvent>(Audience::Optional);
  signals.declare<NativeUserReviewOpenedSuccessfully>(Audience::Optional);
  signals.declare<PacksBundleDownloadEvent>(Audience::Optional);
  signals.declare<SessionStartedEvent>(Audience::Optional);
  signals.declare<UserReviewSentEvent>(Audience::Optional);
  signals.declare<UserTriedToOpenDebugCanvas>(Audience::Optional);
}

}  // namespace ladle::universe
