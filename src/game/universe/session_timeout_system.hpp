#pragma once
#include <optional>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/interfaces/universe_manager.hpp"
#include "kernel/clock.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle::universe {

/// While the game is put away, saves keep the moment at which the player left. When he comes back after as long as the
/// universe's data says, the game begins anew, and so pays him for his absence. An advertisement or a login that has
/// led him away is finished first.
class SessionTimeoutSystem final : public IDisposable, public Lifetime {
 public:
  INJECTED(SessionTimeoutSystem,
           (IUniverseManager & universe, IDataLoaderManager& loaders, zeph::IApplicationEventListener& application,
            zeph::SessionReloader& reloader, zeph::IAnalyticsManager& analytics, Preferences& preferences,
            Device& device, const Clock& clock, SignalBus& signals, zeph::IZephLogger& logger));
  void Dispose() override;

 private:
  Task<> ReadTimeout(IDataLoaderManager& loaders);
  void OnPause();
  void OnResume();
  Task<> Reload();

  IUniverseManager& universe_;
  zeph::SessionReloader& reloader_;
  zeph::IAnalyticsManager& analytics_;
  Preferences& preferences_;
  const Clock& clock_;
  zeph::IZephLogger& logger_;
  std::optional<std::chrono::duration<double, std::ratio<60>>> timeout_;  // known once a world has loaded
  std::optional<Utc> pausedTime_;
  bool isReloading_ = false;
  CancelSource disposal_;
  Subscriptions listening_;
};

}  // namespace ladle::universe
