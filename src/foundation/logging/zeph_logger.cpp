#include "foundation/logging/zeph_logger.hpp"

#include <algorithm>
#include <chrono>

#include "foundation/logging/error_watch.hpp"
#include "foundation/logging/log_file_io.hpp"
#include "foundation/logging/logger_config.hpp"
#include "kernel/console.hpp"
#include "services/crashes/crash_reports.hpp"

namespace ladle::zeph::inline logging {
namespace {

/// Set while this thread shows a line of the log on the console, which must not come back as a new one.
thread_local bool isShowing = false;

}  // namespace

struct ZephLogger::Listener final : Listening {
  std::function<void(const std::string&)> hear;
  std::recursive_mutex hearing;
  std::atomic<bool> hasLeft = false;

  void tell(const std::string& line) {
    std::lock_guard lock(hearing);
    if (!hasLeft) hear(line);
  }
  void end() override {
    std::lock_guard lock(hearing);
    hasLeft = true;
  }
};

ZephLogger::ZephLogger(const LoggerConfig& config, LogFileIO& writer, CrashReporter* crashes, IErrorWatch* watch)
    : config_(config),
      writer_(writer),
      crashes_(crashes),
      watch_(watch),
      logConsole_(config.consoleOutput),
      messagePool_(
          0, [] { return std::make_unique<LogMessage>(); }, [](LogMessage& message) { message.OnDespawn(); },
          [](LogMessage&) {}, [](LogMessage&) {}) {
  consoleErrors_ = console::listen([this](console::Severity severity, std::string_view text) {
    if (isShowing || severity < console::Severity::Error) return;
    if (severity == console::Severity::Exception)
      Record(LogType::ERROR, "Condition " + std::string(text) + ", StackTrace ");
    Record(LogType::ERROR, text);
  });
  writeThread_ = std::thread([this] { WriteLoop(); });
  I("ZephLogger Initialized.", {}, nullptr);
  I("Session Started!", {}, nullptr);
}

ZephLogger::~ZephLogger() {
  Dispose();
  writeThread_.join();
}

void ZephLogger::D(std::string_view logText, LogArguments arguments) {
  Log(LogType::INFO, logText, std::move(arguments));
}
void ZephLogger::I(std::string_view logText, LogArguments arguments, std::exception_ptr exception) {
  Log(LogType::INFO, logText, std::move(arguments), exception);
}
void ZephLogger::W(std::string_view logText, LogArguments arguments, std::exception_ptr exception) {
  Log(LogType::WARNING, logText, std::move(arguments), exception);
}
void ZephLogger::E(std::string_view logText, LogArguments arguments, std::exception_ptr exception) {
  if (watch_) watch_->OnError(Filled(logText, arguments) + (exception ? ": " + console::describe(exception) : ""));
  Log(LogType::ERROR, logText, std::move(arguments), exception);
  if (!exception || !crashes_) return;
  crashes_->log(console::describe(exception));
  crashes_->report(exception);
}

void ZephLogger::Log(LogType type, std::string_view text, LogArguments arguments, const std::exception_ptr& exception) {
  std::string whole;
  if (exception) text = whole = std::string(text) + "\n" + console::trace(exception);
  Record(type, text, std::move(arguments));
  if (!logConsole_) return;
  isShowing = true;
  ShowOnConsole(type, text);
  isShowing = false;
}

void ZephLogger::Record(LogType type, std::string_view text, LogArguments arguments) {
  LogMessage& message = messagePool_.GetInstance();
  message.Fill(text, std::move(arguments), type);
  bool isTaken;
  {
    std::lock_guard lock(sync_);
    isTaken = isRunning_;
    if (isTaken) currentMessages_.push_back(&message);
    if (currentMessages_.size() >= std::size_t(config_.maxEntryCount)) wake_.notify_one();
  }
  if (!isTaken) messagePool_.ReturnInstance(message);
}

void ZephLogger::WriteLoop() {
  isShowing = true;  // what fails here is for the console alone
  auto interval = std::chrono::milliseconds(config_.autoSaveInterval);
  for (bool isLast = false; !isLast;) {
    std::vector<std::shared_ptr<Listener>> listeners;
    bool isEraseDue;
    {
      std::unique_lock lock(sync_);
      wake_.wait_for(lock, interval, [this] {
        return !isRunning_ || isEraseDue_ || currentMessages_.size() >= std::size_t(std::max(config_.maxEntryCount, 1));
      });
      isLast = !isRunning_;
      isEraseDue = std::exchange(isEraseDue_, false);
      currentMessages_.swap(messagesBeingWritten_);
      std::erase_if(listeners_, [](auto& listener) { return listener->hasLeft.load(); });
      listeners = listeners_;
    }
    if (isEraseDue) writer_.Erase();
    WriteBatch(listeners);
  }
  writer_.Dispose();
}

void ZephLogger::WriteBatch(const std::vector<std::shared_ptr<Listener>>& listeners) {
  std::exception_ptr failure;
  for (LogMessage* message : messagesBeingWritten_) {
    try {
      const std::string line = message->ToString();
      writer_.Write(line);
      for (auto& listener : listeners) listener->tell(line);
    } catch (...) {  // told once for all
      failure = std::current_exception();
    }
    messagePool_.ReturnInstance(*message);
  }
  messagesBeingWritten_.clear();
  console::report(failure, "writing the log");
}

Subscription ZephLogger::LogListener(std::function<void(const std::string&)> listener) {
  auto seat = std::make_shared<Listener>();
  seat->hear = std::move(listener);
  std::lock_guard lock(sync_);
  listeners_.push_back(seat);
  return Subscription(seat);
}

void ZephLogger::Dispose() {
  if (std::exchange(isDisposed_, true)) return;
  I("Session Ended!", {}, nullptr);
  std::lock_guard lock(sync_);
  isRunning_ = false;
  wake_.notify_one();
}

std::string ZephLogger::ReadLogs() {
  return writer_.Read();
}
std::string ZephLogger::GetLastLog() {
  return writer_.GetLastLog();
}
std::map<std::string, std::string> ZephLogger::GetLastLogs(int count) {
  return writer_.GetLastLogs(count);
}
void ZephLogger::SendLogs() {
  writer_.Send();
}

/// The writing thread does it, since it may have old lines in its hands.
void ZephLogger::EraseLogs() {
  std::lock_guard lock(sync_);
  for (LogMessage* message : std::exchange(currentMessages_, {})) messagePool_.ReturnInstance(*message);
  isEraseDue_ = true;
  wake_.notify_one();
}

}  // namespace ladle::zeph::inline logging
