#include "foundation/recovery/session_reloader.hpp"

#include <stdexcept>

#include "engine/scene/boot_scene.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"
#include "services/online/analytics.hpp"

namespace ladle::zeph::inline error_handler {

FIELDS(SessionReloadStarted)

SessionReloader::SessionReloader(SignalBus& signalBus, IAnalyticsManager* analyticsManager, IZephLogger& logger,
                                 BootScene& bootScene)
    : signalBus_(signalBus), analyticsManager_(analyticsManager), logger_(logger), bootScene_(bootScene) {}

Task<bool> SessionReloader::ReloadSession(CancelToken token) {
  try {
    signalBus_.fire(SessionReloadStarted{});
    if (!analyticsManager_) throw std::logic_error("a session cannot begin without an analytics manager");
    analyticsManager_->ReinitializeAnalyticsManager();
    onReloadSession_();
    co_await bootScene_.load().endedBy(std::move(token)).quietly();
    co_return true;
  } catch (const std::exception&) {
    if (!analyticsManager_) logger_.I("Analytics Manager is null");
    logger_.E("Reload Session failed. ", {}, std::current_exception());
    co_return false;
  }
}

Task<> SessionReloader::ErrandsEnd(CancelToken token) {
  CancelSource patience{std::move(token)};
  patience.cancelAfter(120, TimeKind::Real);
  co_await when([this] { return !errands_.isAny(); }, patience.token()).quietly();
}

}  // namespace ladle::zeph::inline error_handler
