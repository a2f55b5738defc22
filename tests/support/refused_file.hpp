#pragma once
#include <filesystem>

namespace ladle {

/// For as long as it lives, the system finds this file, and fails to read or write it. What takes its place meanwhile
/// stays.
class RefusedFile {
 public:
  explicit RefusedFile(const std::filesystem::path& file) : file_(file), kept_(file.string() + ".kept") {
    std::filesystem::create_directories(file_.parent_path());
    if (std::filesystem::exists(file_)) std::filesystem::rename(file_, kept_);
    std::filesystem::create_symlink("/proc/self/mem", file_);  // nothing lies at the address 0
  }
  ~RefusedFile() {
    std::error_code ignored;
    if (!std::filesystem::is_symlink(file_)) return;
    std::filesystem::remove(file_, ignored);
    std::filesystem::rename(kept_, file_, ignored);
  }
  RefusedFile(const RefusedFile&) = delete;
  RefusedFile& operator=(const RefusedFile&) = delete;

 private:
  std::filesystem::path file_, kept_;
};

}  // namespace ladle
