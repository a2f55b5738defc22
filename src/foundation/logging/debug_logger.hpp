#pragma once
#include "foundation/logging/logger.hpp"

namespace ladle::zeph::inline logging {

/// The logger where no file is wanted: it shows the bare texts on the console. There is no archive to read.
class DebugLogger final : public IZephLogger {
 public:
  DebugLogger();

  void D(std::string_view logText, LogArguments) override { ShowOnConsole(LogType::DEBUG, logText); }
  void I(std::string_view logText, LogArguments, std::exception_ptr) override { ShowOnConsole(LogType::INFO, logText); }
  void W(std::string_view logText, LogArguments, std::exception_ptr) override {
    ShowOnConsole(LogType::WARNING, logText);
  }
  void E(std::string_view logText, LogArguments, std::exception_ptr) override {
    ShowOnConsole(LogType::ERROR, logText);
  }

  void EnableConsoleLogs(bool) override {}
  bool IsConsoleLoggingEnabled() const override { return true; }

  std::string ReadLogs() override { return ""; }
  /// These two throw std::logic_error.
  std::string GetLastLog() override;
  std::map<std::string, std::string> GetLastLogs(int count) override;
  void SendLogs() override {}
};

}  // namespace ladle::zeph::inline logging
