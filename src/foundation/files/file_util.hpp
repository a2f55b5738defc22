#pragma once
#include <chrono>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/files/bytes.hpp"

namespace ladle::zeph::inline util {

enum class FileMode { CreateNew, Create, Open, OpenOrCreate, Truncate, Append };
enum class FileAccess { Read, Write, ReadWrite };
/// What others may do with the file meanwhile. Only those who open it in the same way are kept to it.
enum class FileShare { None, Read, ReadWrite };

enum class SortType { CREATION_TIME_ASC, CREATION_TIME_DESC, LAST_ACCESS_TIME_ASC, LAST_ACCESS_TIME_DESC };

/// An open file, without a buffer: what is written is with the system when the call returns. Throws std::system_error.
class FileStream {
 public:
  FileStream(const std::string& path, FileMode mode, FileAccess access, FileShare share);
  ~FileStream();
  FileStream(const FileStream&) = delete;
  FileStream& operator=(const FileStream&) = delete;

  /// From where the last read stopped to the end.
  Bytes ReadToEnd();
  void Write(BytesView data);
  /// Waits until the disk has it, so that it survives a power cut.
  void Flush();

 private:
  [[noreturn]] void fail(const char* doing) const;
  std::string path_;
  int file_;
};

struct FileTimes {
  std::chrono::sys_time<std::chrono::nanoseconds> created, written, accessed;
};

/// Small operations on files and lists of paths. Failures of the file system are thrown.
namespace FileUtil {

/// Keeps the paths whose file name contains the filter; one that begins with "/" must begin the name.
/// Throws std::out_of_range for a path without any "/".
void FilterFiles(std::vector<std::string>& files, std::string_view filter);
/// Files of the same moment keep their order.
void SortFiles(std::vector<std::string>& files, SortType sort);
/// Negative, zero or positive, as x is older than y, as old, or younger.
int CompareCreationTime(const std::string& x, const std::string& y);
int CompareLastAccessTime(const std::string& x, const std::string& y);
FileTimes TimesOf(const std::string& path);
std::string GetNameFromPath(std::string_view path);

std::unique_ptr<FileStream> CreateFileStream(const std::string& path, FileMode mode, FileAccess access,
                                             FileShare share = FileShare::Read);
Bytes Read(const std::string& path, FileMode mode = FileMode::Open, FileAccess access = FileAccess::Read,
           FileShare share = FileShare::Read);
void Write(const std::string& path, BytesView data, FileMode mode = FileMode::Create,
           FileAccess access = FileAccess::Write, FileShare share = FileShare::Read);
/// A missing file is no failure.
void Delete(const std::string& path);

/// The digest of the text in 32 hexadecimal digits.
std::string Md5Sum(std::string_view strToEncrypt);

}  // namespace FileUtil

}  // namespace ladle::zeph::inline util
