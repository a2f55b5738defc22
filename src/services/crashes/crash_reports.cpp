/*
 * Collects keys and recent log lines in memory and writes them with a failure's trace as one JSON
 * line. report() clears neither, so later reports repeat them. One mutex covers the memory and the
 * file, which keeps lines from several threads apart.
 */
#include "services/crashes/crash_reports.hpp"

#include <filesystem>
#include <fstream>

#include "kernel/console.hpp"
#include "kernel/json.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

constexpr std::size_t keptLines = 64;
// 1,048,576 bytes. Checked before writing, so the last report may take the file past it.
constexpr std::uintmax_t fullFile = 1 << 20;

}  // namespace

void CrashReports::setKey(std::string_view key, std::string_view value) {
  std::lock_guard lock(mutex_);
  keys_.insert_or_assign(std::string(key), value);
}

void CrashReports::log(std::string_view line) {
  std::lock_guard lock(mutex_);
  // The 65th line pushes out the first.
  if (lines_.size() == keptLines) lines_.pop_front();
  lines_.emplace_back(line);
}

void CrashReports::report(std::exception_ptr failure) {
  JsonNode report = JsonNode::object(), keys = JsonNode::object(), log = JsonNode::list();
  std::lock_guard lock(mutex_);
  for (auto& [key, value] : keys_) keys.set(key, value);
  for (auto& line : lines_) log.add(line);
  auto now = std::chrono::time_point_cast<std::chrono::microseconds>(std::chrono::system_clock::now());
  report.set("time", isoText(now));
  report.set("failure", console::trace(failure));
  report.set("keys", std::move(keys));
  report.set("log", std::move(log));

  std::error_code none;
  // On an error, such as a missing file, file_size() returns the largest number, which would look
  // full; hence the second test.
  bool isFull = std::filesystem::file_size(file_, none) > fullFile && !none;
  // A full file starts over with this report, and the earlier ones are gone.
  std::ofstream(file_, isFull ? std::ios::trunc : std::ios::app) << toJson(report) << "\n";
}

}  // namespace ladle
