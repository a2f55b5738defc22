#pragma once
#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "kernel/under_way.hpp"
#include "services/forward.hpp"

namespace ladle::zeph::inline error_handler {

/// Fired on the project's bus before anything of the old session ends.
struct SessionReloadStarted {
  DESCRIBED(SessionReloadStarted);
};

/// Begins the game anew from its boot scene, without leaving the program.
class SessionReloader final : public Lifetime {
 public:
  INJECTED(SessionReloader,
           (SignalBus & signalBus, IAnalyticsManager* analyticsManager, IZephLogger& logger, BootScene& bootScene));

  /// Ends when the boot scene is there. The token only ends the waiting. False when it failed, which has been logged:
  /// then the old session is still there, or none.
  Task<bool> ReloadSession(CancelToken token = {});

  /// For services that outlive sessions, to forget what belonged to this one. Comes after the signal.
  Event<>& OnReloadSession() { return onReloadSession_; }

  /// What a reload would cut short, though another program may be in front meanwhile: an advertisement that the player
  /// watches for a reward, a login, the deletion of his account. A reload that can wait, waits for it.
  UnderWay& Errands() { return errands_; }
  /// Two minutes at most, since a service may never tell that one has ended.
  Task<> ErrandsEnd(CancelToken token);

 private:
  SignalBus& signalBus_;
  IAnalyticsManager* analyticsManager_;
  IZephLogger& logger_;
  BootScene& bootScene_;
  Event<> onReloadSession_;
  UnderWay errands_;
};

}  // namespace ladle::zeph::inline error_handler
