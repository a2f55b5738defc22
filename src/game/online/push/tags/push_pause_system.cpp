/*
 * Sends a fresh set of push tags when the application pauses. The subscription made in the
 * constructor lasts as long as this object, and its callback keeps references to the four systems,
 * so it must not outlive them.
 */
#include "game/online/push/tags/push_pause_system.hpp"

#include "foundation/scenes/application_event_listener.hpp"
#include "game/online/push/tags/event_notifiers.hpp"
#include "game/online/push/tags/unlock_notifiers.hpp"

namespace ladle::world::inline systems {

PushPauseSystem::PushPauseSystem(QuorPushSystem& push, PushUnlockableNotifierSystem& unlockables,
                                 PushEventWorldsNotifierSystem& eventWorlds, PushRushEventsNotifierSystem& rushes,
                                 zeph::IApplicationEventListener& application)
    : pausing_(application.RegisterToApplicationPause([&](bool isPaused) {
        if (!isPaused) return;
        // Without an argument this only raises an event; PushUnlockableNotifierSystem answers it
        // with the hours.
        push.SendIdleTag();
        unlockables.Dispose();
        eventWorlds.WriteTag();
        rushes.WriteTag();
      })) {}

}  // namespace ladle::world::inline systems
