#pragma once
#include <concepts>
#include <exception>
#include <map>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "kernel/text.hpp"

namespace ladle::zeph::inline logging {

enum class LogType { DEBUG, INFO, WARNING, ERROR };

/// A value that a message names: a text or a number.
class LogArgument {
 public:
  template <std::convertible_to<std::string_view> T>
  LogArgument(const T& text) : text_(std::string_view(text)) {}
  template <class Number>
    requires std::is_arithmetic_v<Number>
  LogArgument(Number value) : text_(toText(value)) {}
  const std::string& text() const { return text_; }

 private:
  std::string text_;
};
using LogArguments = std::vector<LogArgument>;

/// What every part of the game tells of itself, for those who look into a fault later. Any thread may log, and nobody
/// waits for the disk.
///
///   logger.W("No table for {0}, {1} guests wait", {guest.name, waiting});
///   catch (...) { logger.E("The menu cannot be opened", {}, std::current_exception()); }
///
/// Without arguments, braces are just braces.
class IZephLogger {
 public:
  virtual ~IZephLogger() = default;

  virtual void D(std::string_view logText, LogArguments arguments = {}) = 0;
  virtual void I(std::string_view logText, LogArguments arguments = {}, std::exception_ptr exception = nullptr) = 0;
  virtual void W(std::string_view logText, LogArguments arguments = {}, std::exception_ptr exception = nullptr) = 0;
  /// An exception also goes to the crash reports.
  virtual void E(std::string_view logText, LogArguments arguments = {}, std::exception_ptr exception = nullptr) = 0;

  /// Whether lines also show on the engine's console.
  virtual void EnableConsoleLogs(bool isOn) = 0;
  virtual bool IsConsoleLoggingEnabled() const = 0;

  // The archive: one file for each of the last sessions, this one included.
  virtual std::string ReadLogs() = 0;
  virtual std::string GetLastLog() = 0;
  /// The newest files, by their names.
  virtual std::map<std::string, std::string> GetLastLogs(int count) = 0;
  virtual void SendLogs() = 0;
};

/// For the chatter of adapters to outside services. Players' builds drop it.
class IZephDevelopLogger {
 public:
  virtual ~IZephDevelopLogger() = default;
  virtual void DevelopLog(LogType type, std::string_view logText, LogArguments arguments = {},
                          std::exception_ptr exception = nullptr) = 0;
};

/// On the engine's console, in the colour of its level.
void ShowOnConsole(LogType type, std::string_view text);

}  // namespace ladle::zeph::inline logging
