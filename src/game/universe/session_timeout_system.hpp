#pragma once
#include <optional>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/interfaces/universe_manager.hpp"
#include "game/world_core/timelines/persistent_timers.hpp"
#include "kernel/clock.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle::universe {

/// Decides whether the player has paused or was absent. While the game is put away, saves keep the moment at which he
/// left, and what he has paid for stands still. If he comes back before the time that the universe's data says, both go
/// on. Otherwise the game begins anew from that save, as after any absence. An advertisement or a login that has led
/// him away is finished first.
class SessionTimeoutSystem final : public IDisposable, public Lifetime {
 public:
  INJECTED(SessionTimeoutSystem,
           (IUniverseManager & universe, IDataLoaderManager& loaders, zeph::IApplicationEventListener& application,
            zeph::SessionReloader& reloader, zeph::IAnalyticsManager& analytics, Preferences& preferences,
            Device& device, const Clock& clock, world::UniversalTimers& timers, SignalBus& signals,
            zeph::IZephLogger& logger));
  void Dispose() override;

 private:
  Task<> ReadTimeout();
  void OnPause();
  void OnResume();
  Task<> Reload();

  IUniverseManager& universe_;
  IDataLoaderManager& loaders_;
  zeph::SessionReloader& reloader_;
  zeph::IAnalyticsManager& analytics_;
  Preferences& preferences_;
  const Clock& clock_;
  world::UniversalTimers& timers_;
  zeph::IZephLogger& logger_;
  std::optional<std::chrono::duration<double, std::ratio<60>>> timeout_;  // known once a world loads
  std::optional<Utc> pausedTime_;
  bool isReloading_ = false;
  CancelSource disposal_;
  Subscriptions listening_;
};

}  // namespace ladle::universe
