#pragma once
#include "foundation/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline systems {

class PushEventWorldsNotifierSystem;
class PushRushEventsNotifierSystem;
class PushUnlockableNotifierSystem;
class QuorPushSystem;

/// Has all tags written whenever the player puts the game away, since the device may end it there without a word.
class PushPauseSystem final {
 public:
  INJECTED(PushPauseSystem, (QuorPushSystem & push, PushUnlockableNotifierSystem& unlockables,
                             PushEventWorldsNotifierSystem& eventWorlds, PushRushEventsNotifierSystem& rushes,
                             zeph::IApplicationEventListener& application));

 private:
  Subscription pausing_;
};

}  // namespace ladle::world::inline systems
