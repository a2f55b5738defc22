#pragma once
#include <stdexcept>
#include <string>

#include "kernel/describe.hpp"
#include "kernel/task.hpp"

namespace ladle::inline localisation {

/// Asks the player before a bundle group is fetched, and shows how far that has come.
class IDownloadUI {
 public:
  enum class FontExceptionCode { NoInternet, DownloadProblem };
  struct FontException : std::runtime_error {
    FontException(FontExceptionCode code, const std::string& message)
        : std::runtime_error("FontException: " + message), ExceptionCode(code) {}
    FontExceptionCode ExceptionCode;
  };

  struct Request {
    std::string bundleId;
    bool askToDownload = true;
    bool isInitialDownload = false;  // the game's start wants it, not the player
    std::string locale{};
    std::string downloadSprite{};       // an icon, if any
    std::string questionLabelString{};  // empty: the last one
  };

  virtual ~IDownloadUI() = default;
  /// Ends the one before, without success.
  virtual void StartDownload(Request request) = 0;
  /// Whether the group is loaded now: false when the player declines, also after a failure.
  virtual Task<bool> WaitUntilDownloadComplete() = 0;
};

/// A language's font has arrived.
struct LanguageDownloadAnalyticsEvent {
  int State = 0;  // 0: at the start; 1: the player chose it
  std::string Lang;
  DESCRIBED(LanguageDownloadAnalyticsEvent);
};

}  // namespace ladle::inline localisation
