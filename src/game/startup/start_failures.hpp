#pragma once
#include "foundation/errors/component_exception.hpp"
#include "foundation/errors/errors.hpp"

namespace ladle::inline startup {

struct SessionInitializerException : zeph::ComponentException {
  SessionInitializerException(std::string_view text, int errorCode)
      : ComponentException("SessionInitializer", text, errorCode) {}
};

/// Ends the start where it stands. The player gets the boot scene's dialog with the code.
struct StartFailure {
  static constexpr const char* tryLater = "An error occured. Please try again later.";

  int errorCode;
  std::string crashMessage, userMessage;
  std::exception_ptr exception{};

  /// With an exception of this class that bears the message and the code.
  template <class Exception>
  static StartFailure Of(int errorCode, std::string crashMessage, std::string userMessage) {
    auto exception = std::make_exception_ptr(Exception(crashMessage, errorCode));
    return {errorCode, std::move(crashMessage), std::move(userMessage), exception};
  }

  void ReportTo(zeph::IErrorHandler& errors) const {
    zeph::ErrorReport report{.crashMessage = crashMessage,
                             .errorCode = errorCode,
                             .forceQuit = true,
                             .userMessage = userMessage,
                             .dummyUI = true};
    exception ? errors.FromException(exception, report) : errors.FromError(report);
  }
};

}  // namespace ladle::inline startup
