/*
 * Writes the new content to a neighbour named ".new" and renames that over the file, so a reader
 * finds either the old content or the new. The steps are construction, write() as often as needed,
 * then putInPlace(); without the last, the destructor removes the neighbour.
 */
#include "kernel/replace_file.hpp"

#include <cerrno>
#include <system_error>

#include <fcntl.h>
#include <unistd.h>

#include "kernel/stored_file.hpp"

namespace ladle {

FileReplacement::FileReplacement(const std::filesystem::path& file) : file_(file), fresh_(file.string() + ".new") {
  makeWayFor(file_);
  makeWayFor(fresh_);
  open_ = open(fresh_.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
  // A constructor that throws gets no destructor call, but here no descriptor is open yet.
  if (open_ < 0) fail();
}

FileReplacement::~FileReplacement() {
  close(open_);
  std::error_code ignored;
  if (!isInPlace_) std::filesystem::remove(fresh_, ignored);
}

void FileReplacement::write(std::string_view content, OnDisk when) {
  // One call may take only part of the content: the loop goes on with the rest, and repeats a call
  // that a signal interrupted.
  while (!content.empty()) {
    ssize_t count = ::write(open_, content.data(), content.size());
    if (count < 0 && errno != EINTR) fail();
    if (count > 0) content.remove_prefix(std::size_t(count));
  }
  // This comes before the rename, so the file's name never leads to content that is still to be
  // forced out.
  if (when == OnDisk::Now && fsync(open_) != 0) fail();
}

void FileReplacement::putInPlace() {
  std::filesystem::rename(fresh_, file_);
  isInPlace_ = true;
}

void FileReplacement::fail() const {
  throw std::system_error(errno, std::generic_category(), "writing " + file_.string());
}

void forceToDisk(const std::filesystem::path& anyFileOrFolder) {
  const int open = ::open(anyFileOrFolder.c_str(), O_RDONLY | O_CLOEXEC);
  const bool isDone = open >= 0 && syncfs(open) == 0;
  // Kept now, since close() may overwrite errno.
  const int reason = errno;
  if (open >= 0) close(open);
  if (!isDone) throw std::system_error(reason, std::generic_category(), "keeping " + anyFileOrFolder.string());
}

void replaceFile(const std::filesystem::path& file, std::string_view content, OnDisk when) {
  FileReplacement fresh(file);
  fresh.write(content, when);
  fresh.putInPlace();
}

}  // namespace ladle
