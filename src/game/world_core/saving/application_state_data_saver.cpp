#include "game/world_core/saving/application_state_data_saver.hpp"

#include "foundation/logging/logger.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "foundation/scenes/application_event_listener.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"

namespace ladle::world {

ApplicationStateDataSaver::ApplicationStateDataSaver(IDataSaveSystem& dataSaveSystem, zeph::IZephLogger& logger,
                                                     zeph::IApplicationEventListener& applicationEventListener,
                                                     zeph::SessionReloader* sessionReloader)
    : pausing_(applicationEventListener.RegisterToApplicationPause([&](bool isPaused) {
        if (!isPaused) return;
        logger.I("Application paused. Saving data.");
        dataSaveSystem.SaveAtOnce(true, false).forget();
      })) {
  // Whoever reloads because this state must not be kept has locked the saver.
  if (sessionReloader)
    reloading_ = sessionReloader->OnReloadSession().add([&] { dataSaveSystem.SaveAtOnce(false, true).forget(); });
}

}  // namespace ladle::world
