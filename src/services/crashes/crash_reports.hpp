#pragma once
#include <deque>
#include <exception>
#include <map>
#include <mutex>
#include <string>
#include <string_view>

namespace ladle {

/// Tells the makers of the game what went wrong at a player's. Any thread may call it.
class CrashReporter {
 public:
  virtual ~CrashReporter() = default;
  /// What every later report says of the player's situation: "World" is "Downtown".
  virtual void setKey(std::string_view key, std::string_view value) = 0;
  /// What happened before: a report brings the latest lines along.
  virtual void log(std::string_view line) = 0;
  /// A failure that the game survived.
  virtual void report(std::exception_ptr failure) = 0;
};

/// Keeps the reports in a file on the device, one JSON object a line, since there is nobody to send them to.
class CrashReports final : public CrashReporter {
 public:
  explicit CrashReports(std::string file) : file_(std::move(file)) {}

  void setKey(std::string_view key, std::string_view value) override;
  void log(std::string_view line) override;
  void report(std::exception_ptr failure) override;

 private:
  std::mutex mutex_;
  std::string file_;
  std::map<std::string, std::string, std::less<>> keys_;
  std::deque<std::string> lines_;
};

}  // namespace ladle
