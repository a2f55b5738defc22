#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::zeph::inline logging {

/// The archive: a folder with one numbered log file for each of the last sessions. A new one begins this session's file
/// and lets the oldest go.
///
/// Any thread may use it; one that reads keeps the writer waiting. Where no file can be made, lines are dropped.
class LogFileIO final {
 public:
  INJECTED(LogFileIO, (const LoggerConfig& config));
  ~LogFileIO();

  /// One line, which is with the system when the call returns.
  void Write(std::string_view text);

  /// All files, one after the other.
  std::string Read();
  std::string GetLastLog();
  /// By their names.
  std::map<std::string, std::string> GetLastLogs(int count);
  /// Leaves a mail with the whole archive beside its folder, for the player's mail program to send.
  void Send();
  /// All files, and that mail. This session's begins anew.
  void Erase();

  /// Moves this session's file away; a new one goes on under its name.
  void MoveTo(const std::string& destination);
  void CopyTo(const std::string& destination);

  /// Closes the file for good. The logger does that, when its last line is written.
  void Dispose();

 private:
  void Open();
  void DeleteSurplus();
  std::string MailFile() const;
  /// The oldest session first.
  std::vector<std::string> Files() const;
  std::vector<std::string> FilesForReader() const;
  std::int64_t SessionNumber(std::string_view path) const;

  const LoggerConfig& config_;
  std::mutex sync_;
  std::string archivePath_, logFile_;
  std::unique_ptr<FileStream> streamWriter_;
};

}  // namespace ladle::zeph::inline logging
