#include "game/content/schemas/manifest_error_reporter.hpp"

#include "engine/device/preferences.hpp"
#include "foundation/errors/errors.hpp"
#include "foundation/feedback/last_logs.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/clock.hpp"
#include "services/crashes/crash_reports.hpp"
#include "services/online/authentication.hpp"

namespace ladle::versions {

ManifestFetchException::ManifestFetchException(const zeph::ManifestBlockInfo& manifest, zeph::LoadState state,
                                               const std::string& message)
    : runtime_error("<b>[" + toText(ERROR_CODE) + "] Failed to fetch manifest " + manifest.ManifestBlockIdentifier +
                    " for version " + manifest.ManifestBlockVersion + " with loadState " +
                    std::string(enumName(state)) + ":</b> " + message) {}

ManifestErrorReporter::ManifestErrorReporter(zeph::IZephLogger& logger, zeph::IErrorHandler& errors,
                                             CrashReporter& crashes, zeph::IAuthenticationManager& authentication,
                                             zeph::IZephLogSender& logSender, Preferences& preferences,
                                             const Clock& clock)
    : logger_(logger),
      errors_(errors),
      crashes_(crashes),
      authentication_(authentication),
      logSender_(logSender),
      preferences_(preferences),
      clock_(clock) {}

void ManifestErrorReporter::Report(const zeph::ManifestBlockInfo& manifest, zeph::LoadState state,
                                   ManifestFailure failure, CancelToken token) {
  const std::string line = "BaseDataLoader: Manifest fetch failed with state: " + std::string(enumName(state));
  logger_.I(line);
  crashes_.log(line);

  const auto* user = authentication_.GetActiveUser();
  const std::string message =
      "Exception at ManifestBlockManager (" + (user ? "UserId: " + user->userId : "User NotLogged In") + "): ";
  const ManifestFetchException exception(manifest, state, message);
  logger_.E(message + exception.what());
  if (state == zeph::LoadState::Error || (state == zeph::LoadState::Exception && user)) UploadLogs(std::move(token));
  errors_.FromException(std::make_exception_ptr(exception), {.crashMessage = message,
                                                             .errorCode = ManifestFetchException::ERROR_CODE,
                                                             .forceQuit = failure == ManifestFailure::Fatal,
                                                             .worldId = ""});
}

void ManifestErrorReporter::UploadLogs(CancelToken token) {
  preferences_.set(PLAYER_PREFS_KEY, 1);
  const auto* user = authentication_.GetActiveUser();
  if (!user) return;
  zeph::SendLastLogs(logger_, logSender_, user->userId, zeph::LogFolderAt(clock_.utc()), token, zeph::UserIdFirst::No,
                     LOG_FB_PATH);
}

}  // namespace ladle::versions
