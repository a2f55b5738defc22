#pragma once
#include "foundation/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline systems {

/// Saves when the player puts the game away, also for good, and before a reload.
class ApplicationStateDataSaver final {
 public:
  INJECTED(ApplicationStateDataSaver,
           (IDataSaveSystem & dataSaveSystem, zeph::IZephLogger& logger,
            zeph::IApplicationEventListener& applicationEventListener, zeph::SessionReloader* sessionReloader));

 private:
  Subscription pausing_, reloading_;
};

}  // namespace ladle::world::inline systems
