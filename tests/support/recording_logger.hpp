/*
 * Gathers log lines of four levels into one string that a test can compare or search. Arguments
 * and exceptions that come with a line are dropped.
 */
#pragma once
#include <string>

#include "foundation/logging/logger.hpp"

namespace ladle {

/// Keeps what is logged in one text: "W: No table\n". On the main thread only.
class RecordingLogger final : public zeph::IZephLogger {
 public:
  void D(std::string_view text, zeph::LogArguments) override { add("D: ", text); }
  void I(std::string_view text, zeph::LogArguments, std::exception_ptr) override { add("I: ", text); }
  void W(std::string_view text, zeph::LogArguments, std::exception_ptr) override { add("W: ", text); }
  void E(std::string_view text, zeph::LogArguments, std::exception_ptr) override { add("E: ", text); }
  void EnableConsoleLogs(bool) override {}
  bool IsConsoleLoggingEnabled() const override { return false; }
  std::string ReadLogs() override { return lines; }
  // The whole text too, not just its last line; reading clears nothing.
  std::string GetLastLog() override { return lines; }
  // The number asked for is ignored: the answer is whatever the test has put into files.
  std::map<std::string, std::string> GetLastLogs(int) override { return files; }
  void SendLogs() override {}

  std::string lines;
  std::map<std::string, std::string> files;

 private:
  void add(const char* level, std::string_view text) { ((lines += level) += text) += '\n'; }
};

}  // namespace ladle
