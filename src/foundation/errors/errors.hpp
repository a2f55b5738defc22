#pragma once
#include <exception>
#include <stdexcept>
#include <string>

#include "kernel/task.hpp"

namespace ladle::zeph::inline error_handler {

/// What is told of a failure besides the exception.
struct ErrorReport {
  std::string crashMessage{};  // for those who look into it
  int errorCode = 0;
  bool forceQuit = false;     // the game cannot go on: the crash dialog opens
  std::string userMessage{};  // for the player, where the dialog has no text for the code
  std::string worldId = "null";
  bool dummyUI = false;  // the texts are not there yet: the boot scene's own dialog opens
  /// What the dialog's button says. It begins the game anew in any case.
  std::string buttonKey = "CUI_Retry";
};

/// Where every part of the game reports what went wrong. A report is counted, and an exception also goes to the crash
/// reports and the log. The game runs on in any case, so whoever reports decides whether to stop.
///
///   errors.FromException(std::current_exception(), {.crashMessage = "No menu", .errorCode = 127, .forceQuit = true});
class IErrorHandler {
 public:
  virtual ~IErrorHandler() = default;

  virtual void FromException(std::exception_ptr exception, const ErrorReport& report) = 0;
  /// For failures that threw nothing.
  void FromError(const ErrorReport& report) { FromErrorWithType<std::runtime_error>(report); }
  template <class T>
  void FromErrorWithType(const ErrorReport& report) {
    FromException(std::make_exception_ptr(T(report.crashMessage)), report);
  }

  /// Later crash reports tell that the player has come so far.
  virtual void LogMilestone(const std::string& milestoneDescription) = 0;
  /// Tells the player something, and ends when he has pressed the button. Without a title it is bad news.
  virtual Task<> Alert(std::string message, std::string buttonText, std::string title = {}) = 0;
  /// The same, in his language, for what cannot go on without a network. The button means that he wants it tried again.
  virtual Task<> AlertNoConnection() = 0;
};

}  // namespace ladle::zeph::inline error_handler
