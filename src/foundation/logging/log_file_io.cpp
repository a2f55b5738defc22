/*
 * Keeps one log file per session in the archive folder. The constructor numbers this session after
 * the highest number found, opens its file and deletes surplus ones; Write then appends, while
 * reading, mailing and erasing find their files through Files. The public methods lock sync_,
 * which is not recursive, so the private helpers take no lock and rely on their caller for it.
 * While streamWriter_ is empty, lines are dropped.
 */
#include "foundation/logging/log_file_io.hpp"

#include <algorithm>
#include <filesystem>

#include "foundation/files/file_util.hpp"
#include "foundation/logging/archive_mail.hpp"
#include "foundation/logging/logger_config.hpp"
#include "kernel/console.hpp"
#include "kernel/stored_file.hpp"
#include "kernel/text.hpp"

namespace ladle::zeph::inline logging {
namespace {

std::string textOf(const std::string& file) {
  return std::string(AsText(FileUtil::Read(file)));
}

}  // namespace

LogFileIO::LogFileIO(const LoggerConfig& config) : config_(config), archivePath_(config.path + config.archivePath) {
  try {
    std::filesystem::create_directories(archivePath_);
    std::vector<std::string> files = Files();
    // Files come sorted, so the last one has the highest number: after 9 and 10 this session is
    // 11, and an empty folder gives 1.
    std::int64_t session = files.empty() ? 1 : SessionNumber(files.back()) + 1;
    logFile_ = archivePath_ + config.fileName + toText(session) + config.fileType;
    Open();
    DeleteSurplus();
  } catch (...) {
    console::error("Cannot create streamWriter : " + console::trace(std::current_exception()));
  }
}

LogFileIO::~LogFileIO() = default;

void LogFileIO::Open() {
  makeWayFor(logFile_);
  streamWriter_ = FileUtil::CreateFileStream(logFile_, FileMode::Append, FileAccess::Write, FileShare::ReadWrite);
}

void LogFileIO::DeleteSurplus() {
  std::vector<std::string> files = Files();
  std::erase(files, logFile_);  // it stays, even if the device's clock was set back
  FileUtil::FilterFiles(files, config_.fileName);
  FileUtil::SortFiles(files, SortType::CREATION_TIME_ASC);
  // This session's file counts towards the limit. With maxArchiveFiles at 5, four others may stay,
  // so of six the two oldest go; at 1 or less, none stays.
  std::size_t others = std::size_t(std::max(config_.maxArchiveFiles - 1, 0));
  for (std::size_t i = 0; i + others < files.size(); ++i) FileUtil::Delete(files[i]);
}

std::int64_t LogFileIO::SessionNumber(std::string_view path) const {
  if (!path.ends_with(config_.fileType)) return 0;
  path.remove_suffix(config_.fileType.size());
  // Just the digits at the end count, so "game2_17" gives 17. Where all is digits, npos + 1 wraps
  // to 0 and nothing is cut off.
  path.remove_prefix(path.find_last_not_of("0123456789") + 1);
  return fromText<std::int32_t>(path).value_or(0);
}

std::vector<std::string> LogFileIO::Files() const {
  std::vector<std::string> files;
  for (auto& entry : std::filesystem::directory_iterator(archivePath_))
    if (entry.is_regular_file()) files.push_back(entry.path().string());
  std::sort(files.begin(), files.end(), [this](auto& a, auto& b) {
    // By number first, since as text "10" would come before "9"; the path settles equal numbers.
    return std::pair(SessionNumber(a), std::string_view(a)) < std::pair(SessionNumber(b), std::string_view(b));
  });
  return files;
}

std::vector<std::string> LogFileIO::FilesForReader() const {
  std::vector<std::string> files = Files();
  console::info("Archive path: " + archivePath_);
  for (auto& file : files) console::info(file);
  if (!files.empty()) console::info("Last Log File: " + files.back());
  return files;
}

void LogFileIO::Write(std::string_view text) {
  std::lock_guard lock(sync_);
  if (streamWriter_) streamWriter_->Write(AsBytes(std::string(text) + "\n"));
}

std::string LogFileIO::Read() {
  std::lock_guard lock(sync_);
  std::string all;
  for (auto& file : Files()) all += textOf(file) + "\n";
  return all;
}

std::string LogFileIO::GetLastLog() {
  std::lock_guard lock(sync_);
  std::vector<std::string> files = FilesForReader();
  return files.empty() ? "" : textOf(files.back());
}

std::map<std::string, std::string> LogFileIO::GetLastLogs(int count) {
  std::lock_guard lock(sync_);
  std::vector<std::string> files = FilesForReader();
  std::map<std::string, std::string> logs;
  // Takes files from the newest end. A count of 0 or less gives an empty map, and a large one
  // stops when the files run out.
  for (; count > 0 && !files.empty(); --count, files.pop_back())
    logs.emplace(FileUtil::GetNameFromPath(files.back()), textOf(files.back()));
  return logs;
}

void LogFileIO::Send() {
  std::lock_guard lock(sync_);
  FileUtil::Write(MailFile(), AsBytes(ArchiveMail(config_, Files())));
}

std::string LogFileIO::MailFile() const {
  return config_.path + config_.fileName + ".eml";
}

void LogFileIO::Erase() {
  try {
    std::lock_guard lock(sync_);
    // Closed before its file is removed; Open then makes it again under the same name.
    streamWriter_.reset();
    std::error_code ignored;  // one that stays must not save the others
    for (auto& file : Files()) std::filesystem::remove(file, ignored);
    std::filesystem::remove(MailFile(), ignored);
    Open();
  } catch (...) {
    console::error("The logs cannot be erased: " + console::trace(std::current_exception()));
  }
}

void LogFileIO::MoveTo(const std::string& destination) {
  try {
    std::lock_guard lock(sync_);
    // The stream is still open here. If the rename throws, Open is not reached and Write goes on
    // with the old stream.
    std::filesystem::rename(logFile_, destination);
    Open();
  } catch (...) {
    console::error("Copy Working File Exception For Destination (" + destination +
                   ") : " + console::trace(std::current_exception()));
  }
}

void LogFileIO::CopyTo(const std::string& destination) {
  try {
    std::lock_guard lock(sync_);
    // The lock keeps Write from adding to the file while it is copied.
    std::filesystem::copy_file(logFile_, destination, std::filesystem::copy_options::overwrite_existing);
  } catch (...) {
    console::error("Copy Working File Exception : " + console::trace(std::current_exception()));
  }
}

void LogFileIO::Dispose() {
  std::lock_guard lock(sync_);
  streamWriter_.reset();
}

}  // namespace ladle::zeph::inline logging
