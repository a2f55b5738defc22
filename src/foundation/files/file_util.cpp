/*
 * Works on files through POSIX calls and turns their failures into std::system_error. FileStream
 * owns one descriptor and, with it, a possible lock; Read and Write in FileUtil open such a stream
 * for a single call. Sorting and comparing take their times from TimesOf, so they agree on what
 * counts as the creation time.
 */
#include "foundation/files/file_util.hpp"

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <stdexcept>
#include <system_error>
#include <utility>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include "foundation/files/crypto.hpp"
#include "kernel/class.hpp"

namespace ladle::zeph::inline util {

CLASS_SPACE("ZephPlugins.ZephUtil")

namespace {

int flagsOf(FileMode mode, FileAccess access) {
  int flags = access == FileAccess::Read ? O_RDONLY : access == FileAccess::Write ? O_WRONLY : O_RDWR;
  switch (mode) {
    case FileMode::CreateNew:
      return flags | O_CREAT | O_EXCL;
    case FileMode::Create:
      return flags | O_CREAT;  // it is emptied once it is ours
    case FileMode::Open:
    case FileMode::Truncate:
      return flags;
    case FileMode::OpenOrCreate:
      return flags | O_CREAT;
    case FileMode::Append:
      return flags | O_CREAT | O_APPEND;
  }
  // Reached only by a number cast to FileMode that names none of its values.
  throw std::out_of_range("mode");
}

auto momentOf(const statx_timestamp& time) {
  return std::chrono::sys_time<std::chrono::nanoseconds>(std::chrono::seconds(time.tv_sec) +
                                                         std::chrono::nanoseconds(time.tv_nsec));
}

template <class T>
int compare(T x, T y) {
  return x < y ? -1 : x > y;
}

}  // namespace

/// Without waiting, since a pipe may lie in the file's place.
FileStream::FileStream(const std::string& path, FileMode mode, FileAccess access, FileShare share)
    : path_(path), file_(open(path.c_str(), flagsOf(mode, access) | O_CLOEXEC | O_NONBLOCK, 0666)) {
  if (file_ < 0) fail("opening");
  // FileShare::None asks for the file alone, and reading with FileShare::Read shares it with other
  // readers. Other combinations take no lock. LOCK_NB makes a file that is held elsewhere fail at
  // once instead of waiting.
  int lock = share == FileShare::None ? LOCK_EX : share == FileShare::Read && access == FileAccess::Read ? LOCK_SH : 0;
  bool isOurs = !lock || flock(file_, lock | LOCK_NB) == 0;
  // Emptied only after the lock is held, or opening would destroy a file that someone else is
  // still using.
  if (isOurs && (mode == FileMode::Create || mode == FileMode::Truncate)) isOurs = ftruncate(file_, 0) == 0;
  if (isOurs) return;
  // The destructor does not run when a constructor throws, so the file is closed here. Closing may
  // change errno, which fail reads, so the reason is kept across it.
  int reason = errno;
  close(file_);
  errno = reason;
  fail("opening");
}

FileStream::~FileStream() {
  close(file_);
}

// Takes the cause from errno: call it before anything else can change that.
void FileStream::fail(const char* doing) const {
  throw std::system_error(errno, std::generic_category(), std::string(doing) + " " + path_);
}

Bytes FileStream::ReadToEnd() {
  struct stat info;
  if (fstat(file_, &info) != 0) fail("reading");
  // The whole size is only an upper bound. With 40 of 100 bytes read before, the loop gets 60 and
  // the buffer is cut to 60. What is appended after fstat is not read, and what reports no size,
  // such as a pipe, gives an empty result.
  Bytes data(std::size_t(std::max<off_t>(info.st_size, 0)));
  std::size_t size = 0;
  while (size < data.size()) {
    ssize_t count = read(file_, data.data() + size, data.size() - size);
    // EINTR means that a signal came before any data; the loop simply tries again.
    if (count < 0 && errno != EINTR) fail("reading");
    if (count == 0) break;
    if (count > 0) size += std::size_t(count);
  }
  data.resize(size);
  return data;
}

void FileStream::Write(BytesView data) {
  while (!data.empty()) {
    // The system may take less than it was given, so the loop goes on with the rest. If a later
    // round throws, the earlier parts are already in the file.
    ssize_t count = write(file_, data.data(), data.size());
    if (count < 0 && errno != EINTR) fail("writing");
    if (count > 0) data = data.subspan(std::size_t(count));
  }
}

void FileStream::Flush() {
  if (fsync(file_) != 0) fail("writing");
}

void FileUtil::FilterFiles(std::vector<std::string>& files, std::string_view filter) {
  std::erase_if(files, [filter](const std::string& path) {
    auto slash = path.rfind('/');
    if (slash == path.npos) throw std::out_of_range("this path has no file name of its own: " + path);
    // The slash stays in the searched part, which lets a filter mark the beginning of a name:
    // "/log" keeps "/a/log1" but not "/a/my_log". Folder names are not searched.
    return std::string_view(path).substr(slash).find(filter) == path.npos;
  });
}

void FileUtil::SortFiles(std::vector<std::string>& files, SortType sort) {
  // Counts on the order of the enum: a new kind of sorting must lie between these two, and the
  // tests below must know it.
  if (sort < SortType::CREATION_TIME_ASC || sort > SortType::LAST_ACCESS_TIME_DESC)
    throw std::out_of_range("sort: there is no order " + std::to_string(int(sort)));
  bool isByAccess = sort == SortType::LAST_ACCESS_TIME_ASC || sort == SortType::LAST_ACCESS_TIME_DESC;
  bool isDescending = sort == SortType::CREATION_TIME_DESC || sort == SortType::LAST_ACCESS_TIME_DESC;
  // Times are read once for each path, so files used meanwhile cannot upset the sorting. The paths
  // are copied, which leaves the list as it was if TimesOf throws.
  std::vector<std::pair<std::chrono::nanoseconds, std::string>> timed;
  for (auto& path : files) {
    FileTimes times = TimesOf(path);
    auto age = (isByAccess ? times.accessed : times.created).time_since_epoch();
    // Negating turns the order round without reversing equal files: times 10 and 20 become -10 and
    // -20, and the newer file comes first.
    timed.emplace_back(isDescending ? -age : age, path);
  }
  // Compares the times alone; comparing whole pairs would order files of the same moment by path.
  std::stable_sort(timed.begin(), timed.end(), [](auto& a, auto& b) { return a.first < b.first; });
  std::transform(timed.begin(), timed.end(), files.begin(), [](auto& file) { return std::move(file.second); });
}

int FileUtil::CompareCreationTime(const std::string& x, const std::string& y) {
  return compare(TimesOf(x).created, TimesOf(y).created);
}
int FileUtil::CompareLastAccessTime(const std::string& x, const std::string& y) {
  return compare(TimesOf(x).accessed, TimesOf(y).accessed);
}

FileTimes FileUtil::TimesOf(const std::string& path) {
  struct statx info;
  // Unlike stat, statx can give the time of creation, and its mask says whether the file system
  // supplied it. A symbolic link is followed to its target.
  if (statx(AT_FDCWD, path.c_str(), 0, STATX_BASIC_STATS | STATX_BTIME, &info) != 0)
    throw std::system_error(errno, std::generic_category(), path);
  FileTimes times{momentOf(info.stx_btime), momentOf(info.stx_mtime), momentOf(info.stx_atime)};
  // Some file systems don't note when a file was made; then it is as old as its oldest time.
  if (!(info.stx_mask & STATX_BTIME)) times.created = std::min(times.written, momentOf(info.stx_ctime));
  return times;
}

std::string FileUtil::GetNameFromPath(std::string_view path) {
  // Without a slash, rfind gives npos, and adding 1 wraps it round to 0.
  return std::string(path.substr(path.rfind('/') + 1));  // the whole path where there is none
}

std::unique_ptr<FileStream> FileUtil::CreateFileStream(const std::string& path, FileMode mode, FileAccess access,
                                                       FileShare share) {
  return std::make_unique<FileStream>(path, mode, access, share);
}

Bytes FileUtil::Read(const std::string& path, FileMode mode, FileAccess access, FileShare share) {
  return FileStream(path, mode, access, share).ReadToEnd();
}

void FileUtil::Write(const std::string& path, BytesView data, FileMode mode, FileAccess access, FileShare share) {
  // The stream ends with this statement, which closes the file and frees its lock. Nothing is
  // flushed, so the data may not be on the disk yet.
  FileStream(path, mode, access, share).Write(data);
}

void FileUtil::Delete(const std::string& path) {
  // Returns false for a missing file instead of throwing. It would also remove an empty folder.
  std::filesystem::remove(path);
}

std::string FileUtil::Md5Sum(std::string_view strToEncrypt) {
  return Crypto::ToHex(Crypto::Md5(AsBytes(strToEncrypt)));
}

}  // namespace ladle::zeph::inline util
