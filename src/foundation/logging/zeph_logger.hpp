#pragma once
#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

#include "foundation/collections/pool.hpp"
#include "foundation/forward.hpp"
#include "foundation/logging/log_message.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/event.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle::zeph::inline logging {

/// Writes the log into this session's file of the archive, a few lines at a time, on a thread of its own. Errors of the
/// engine's console come along. What is logged until it is disposed reaches the file; later lines are dropped.
class ZephLogger final : public IZephLogger, public IDisposable {
 public:
  INJECTED(ZephLogger, (const LoggerConfig& config, LogFileIO& writer, CrashReporter* crashes, IErrorWatch* watch));
  ~ZephLogger() override;

  void D(std::string_view logText, LogArguments arguments) override;
  void I(std::string_view logText, LogArguments arguments, std::exception_ptr exception) override;
  void W(std::string_view logText, LogArguments arguments, std::exception_ptr exception) override;
  void E(std::string_view logText, LogArguments arguments, std::exception_ptr exception) override;

  void EnableConsoleLogs(bool isOn) override { logConsole_ = isOn; }
  bool IsConsoleLoggingEnabled() const override { return logConsole_; }

  std::string ReadLogs() override;
  std::string GetLastLog() override;
  std::map<std::string, std::string> GetLastLogs(int count) override;
  void SendLogs() override;
  /// All that has been logged so far, in any session.
  void EraseLogs();

  void Dispose() override;

  /// Hears each line once it is in the file, on the writing thread. Ending the subscription waits for a running call.
  Subscription LogListener(std::function<void(const std::string& line)> listener);

 private:
  struct Listener;

  void Log(LogType type, std::string_view text, LogArguments arguments, const std::exception_ptr& exception = nullptr);
  void Record(LogType type, std::string_view text, LogArguments arguments = {});
  void WriteLoop();
  void WriteBatch(const std::vector<std::shared_ptr<Listener>>& listeners);

  const LoggerConfig& config_;
  LogFileIO& writer_;
  CrashReporter* crashes_;
  IErrorWatch* watch_;
  std::atomic<bool> logConsole_;
  bool isDisposed_ = false;

  std::mutex sync_;  // guards these
  std::condition_variable wake_;
  std::vector<LogMessage*> currentMessages_;
  std::vector<std::shared_ptr<Listener>> listeners_;
  bool isRunning_ = true, isEraseDue_ = false;

  std::vector<LogMessage*> messagesBeingWritten_;  // the writing thread's own
  Pool<LogMessage> messagePool_;
  Subscription consoleErrors_;
  std::thread writeThread_;
};

}  // namespace ladle::zeph::inline logging
