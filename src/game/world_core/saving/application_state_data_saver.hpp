#pragma once
#include "foundation/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/injected.hpp"

namespace ladle::world::inline systems {

/// Saves when the player puts the game away, also for good.
class ApplicationStateDataSaver final {
 public:
  INJECTED(ApplicationStateDataSaver, (IDataSaveSystem & dataSaveSystem, zeph::IZephLogger& logger,
                                       zeph::IApplicationEventListener& applicationEventListener));

 private:
  Subscription pausing_;
};

}  // namespace ladle::world::inline systems
