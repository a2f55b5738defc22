#include "game/universe/session_timeout_system.hpp"

#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "foundation/scenes/application_event_listener.hpp"
#include "game/data/data_loaders.hpp"
#include "game/data/universe_data.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"
#include "services/online/analytics.hpp"

namespace ladle::universe {

SessionTimeoutSystem::SessionTimeoutSystem(IUniverseManager& universe, IDataLoaderManager& loaders,
                                           zeph::IApplicationEventListener& application,
                                           zeph::SessionReloader& reloader, zeph::IAnalyticsManager& analytics,
                                           Preferences& preferences, Device& device, const Clock& clock,
                                           world::UniversalTimers& timers, SignalBus& signals,
                                           zeph::IZephLogger& logger)
    : universe_(universe),
      loaders_(loaders),
      reloader_(reloader),
      analytics_(analytics),
      preferences_(preferences),
      clock_(clock),
      timers_(timers),
      logger_(logger) {
  device.setSleep(Sleep::Never);
  listening_ += signals.on<FirstWorldOfSessionLoadedEvent>([this] { ReadTimeout().forget(); });
  listening_ += application.RegisterToApplicationPause([this](bool isPaused) { isPaused ? OnPause() : OnResume(); });
}

void SessionTimeoutSystem::Dispose() {
  listening_.clear();
  disposal_.cancel();
}

Task<> SessionTimeoutSystem::ReadTimeout() {
  auto data = (co_await loaders_.GetUniverseDataLoader().GetUniverseData(disposal_.token(), true)).Data;
  if (!data) co_return;
  timeout_.emplace(data->onPauseSessionTimeoutTimeInMinutes);
  logger_.I("SessionTimeoutSystem: Accessed Universe Data.");
}

void SessionTimeoutSystem::OnPause() {
  if (isReloading_) return;
  if (!timeout_ && universe_.GetLoadedWorldCount() > 0) ReadTimeout().forget();  // he leaves while it opens
  universe_.SaveTimeStamp();
  universe_.SetLockSaveTimeStamp(true);
  timers_.Pause();
  pausedTime_ = clock_.steadyUtc();
}

void SessionTimeoutSystem::OnResume() {
  if (isReloading_) return;
  const std::optional<Utc> paused = std::exchange(pausedTime_, {});
  if (!paused) return logger_.W("SessionTimeoutSystem.OnResume: no pause was recorded");
  if (timeout_ && clock_.steadyUtc() - *paused >= *timeout_) {
    preferences_.set("AppStartTime", dateText(clock_.utc()));
    return Reload().forget();  // the timers have run on, as the save has them
  }
  timers_.Resume();
  universe_.SetLockSaveTimeStamp(false);
}

Task<> SessionTimeoutSystem::Reload() {
  isReloading_ = true;
  universe_.SetLockSaveTimeStamp(true);  // also of a world that has opened since he left
  logger_.I("SessionTimeoutSystem: Reloading world due to session timeout");
  if (universe_.ActiveWorldExists()) {  // else one is loading, whose first save would end the absence
    // Until the reload what he earns counts as absence too.
    co_await reloader_.ErrandsEnd(disposal_.token());
    for (int frame = 0; frame < 2; ++frame) co_await nextFrame(disposal_.token());  // for the events of the return
  }
  const std::string world = universe_.GetActiveWorld().worldIdentifier;
  analytics_.TrackCustomAnalyticsEvent("Progression_Session_Pause", zeph::WithCurrency::No, zeph::WithWorldId::No,
                                       {{"world_id", universe_.WithWorldCount(world)}});
  reloader_.ReloadSession(disposal_.token()).forget();
}

}  // namespace ladle::universe
