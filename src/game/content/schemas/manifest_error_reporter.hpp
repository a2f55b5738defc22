#pragma once
#include <stdexcept>
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "foundation/manifests/manifest.hpp"
#include "game/data/data_loaders.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle::versions {

struct ManifestFetchException : std::runtime_error {
  static constexpr int ERROR_CODE = 147;
  ManifestFetchException(const zeph::ManifestBlockInfo& manifest, zeph::LoadState state, const std::string& message);
};

/// Tells of a manifest that could not be had. Where that looks like our own fault, the logs go to the cloud: now, and
/// again after the next sign-in.
class ManifestErrorReporter {
 public:
  /// A preference above 0, and the folder, of logs that wait for the next sign-in.
  static constexpr const char *PLAYER_PREFS_KEY = "should-send-logs", *LOG_FB_PATH = "manifest-fail-logs";

  INJECTED(ManifestErrorReporter, (zeph::IZephLogger & logger, zeph::IErrorHandler& errors, CrashReporter& crashes,
                                   zeph::IAuthenticationManager& authentication, zeph::IZephLogSender& logSender,
                                   Preferences& preferences, const Clock& clock));

  /// The token ends the uploads.
  void Report(const zeph::ManifestBlockInfo& manifest, zeph::LoadState state, ManifestFailure failure,
              CancelToken token);

 private:
  void UploadLogs(CancelToken token);

  zeph::IZephLogger& logger_;
  zeph::IErrorHandler& errors_;
  CrashReporter& crashes_;
  zeph::IAuthenticationManager& authentication_;
  zeph::IZephLogSender& logSender_;
  Preferences& preferences_;
  const Clock& clock_;
};

}  // namespace ladle::versions
