/*
 * Watches how long a start takes and uploads the last logs when it passes the threshold.
 * InitializationStarted() launches the watch, and InitializationEnded() cancels it through watch_,
 * whose token also reaches the waits and the uploads. A stored preference keeps later starts from
 * sending again.
 */
#include "game/startup/logs/initialization_timeout_log_sender.hpp"

#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "foundation/feedback/last_logs.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/clock.hpp"
#include "kernel/waits.hpp"

namespace ladle::inline startup {
namespace {

constexpr const char* sentKey = "sentAutoLog";
constexpr float step = 0.2f, threshold = 120;

}  // namespace

void QuorInitializationTimeoutLogSender::InitializationStarted() {
  // A restart drops the older watch, so that two never count at once.
  std::exchange(watch_, CancelSource()).cancel();
  logger_->I("InitializationTimeoutLogSender: StartingLoop");
  if (preferences_->integer(sentKey) != 1 && !sendingLogs_) Watch(watch_.token()).forget();
}

Task<> QuorInitializationTimeoutLogSender::Watch(CancelToken token) {
  for (float timeElapsed = 0; timeElapsed < threshold;) {
    co_await seconds(step, token);
    // A step that ends while paused is not counted, so about 600 steps make up the 120 seconds.
    if (!isPaused_) timeElapsed += step;
  }
  co_await SendLogs(token);
}

Task<> QuorInitializationTimeoutLogSender::SendLogs(CancelToken token) {
  logger_->I("InitializationTimeoutLogSender: SendingLog");
  sendingLogs_ = true;
  if (!authentication_->IsLoggedIn()) logger_->I("InitializationTimeoutLogSender: Waiting For User Login");
  co_await when([this] { return authentication_->IsLoggedIn(); }, token);

  const std::string now = isoText(Loop::current().clock().utc());
  // The first ten characters of the ISO time are the day, here with dots for dashes; the eight
  // from position 11 are the time of day.
  std::string folder = replaceAll(now.substr(0, 10), "-", ".") + '/' + device_->appVersion();
  std::string name = now.substr(11, 8) + '-' + authentication_->GetActiveUser()->userId;
  auto uploads =
      zeph::SendLastLogs(*logger_, *logSender_, name, folder, token, zeph::UserIdFirst::No, "auto-log-files");
  for (auto& upload : uploads) co_await std::move(upload);
  // A cancelled attempt leaves the mark unset, so a later start may send.
  if (!token.isCancelled()) preferences_->set(sentKey, 1);
}

}  // namespace ladle::inline startup
