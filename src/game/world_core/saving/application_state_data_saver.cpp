#include "game/world_core/saving/application_state_data_saver.hpp"

#include "foundation/logging/logger.hpp"
#include "foundation/scenes/application_event_listener.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"

namespace ladle::world {

ApplicationStateDataSaver::ApplicationStateDataSaver(IDataSaveSystem& dataSaveSystem, zeph::IZephLogger& logger,
                                                     zeph::IApplicationEventListener& applicationEventListener)
    : pausing_(applicationEventListener.RegisterToApplicationPause([&](bool isPaused) {
        if (!isPaused) return;
        logger.I("Application paused. Saving data.");
        dataSaveSystem.ForceSaveData(true, false).forget();
      })) {}

}  // namespace ladle::world
