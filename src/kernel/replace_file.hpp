#pragma once
#include <filesystem>
#include <string_view>

namespace ladle {

/// Whether what is written must survive a power cut from now on, which takes its time.
enum class OnDisk { Soon, Now };

/// Gives a file its new content in one piece: the old one stays until the new one is whole. Its folder must be there;
/// whatever else has the file's name is put aside.
/// Throws std::system_error, and then nothing has changed. Only one thread at a time may replace the same file.
void replaceFile(const std::filesystem::path& file, std::string_view content, OnDisk when = OnDisk::Soon);

/// All that anybody has written so far to the disk on which this lies survives a power cut when it returns. For many
/// files it is far quicker than to wait for each. Throws std::system_error.
void forceToDisk(const std::filesystem::path& anyFileOrFolder);

/// What replaceFile() does in steps, for those who may change their minds. What is not put in place is taken away.
class FileReplacement {
 public:
  explicit FileReplacement(const std::filesystem::path& file);
  ~FileReplacement();
  FileReplacement(const FileReplacement&) = delete;
  FileReplacement& operator=(const FileReplacement&) = delete;

  void write(std::string_view content, OnDisk when);
  void putInPlace();

 private:
  [[noreturn]] void fail() const;
  std::filesystem::path file_, fresh_;
  int open_;
  bool isInPlace_ = false;
};

}  // namespace ladle
