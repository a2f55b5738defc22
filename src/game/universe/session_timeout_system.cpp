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
      reloader_(reloader),
      analytics_(analytics),
      preferences_(preferences),
      clock_(clock),
      timers_(timers),
      logger_(logger) {
  device.setSleep(Sleep::Never);
  listening_ += signals.on<FirstWorldOfSessionLoadedEvent>([this, &loaders] { ReadTimeout(loaders).forget(); });
  listening_ += application.RegisterToApplicationPause([this](bool isPaused) { isPaused ? OnPause() : OnResume(); });
}

void SessionTimeoutSystem::Dispose() {
  listening_.clear();
  disposal_.cancel();
}

Task<> SessionTimeoutSystem::ReadTimeout(IDataLoaderManager& loaders) {
  auto data = (co_await loaders.GetUniverseDataLoader().GetUniverseData(disposal_.token(), true)).Data;
  if (!data) co_return;
  timeout_.emplace(data->onPauseSessionTimeoutTimeInMinutes);
  logger_.I("SessionTimeoutSystem: Accessed Universe Data.");
}

void SessionTimeoutSystem::OnPause() {
  if (isReloading_) return;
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
  logger_.I("SessionTimeoutSystem: Reloading world due to session timeout");
  co_await reloader_.ErrandsEnd(disposal_.token());  // until the reload what he earns counts as absence too
  for (int frame = 0; frame < 2; ++frame) co_await nextFrame(disposal_.token());  // for the events of the return
  const std::string world = universe_.GetActiveWorld().worldIdentifier;
  analytics_.TrackCustomAnalyticsEvent("Progression_Session_Pause", zeph::WithCurrency::No, zeph::WithWorldId::No,
                                       {{"world_id", universe_.WithWorldCount(world)}});
  reloader_.ReloadSession(disposal_.token()).forget();
}

}  // namespace ladle::universe
