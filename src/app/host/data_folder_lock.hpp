#pragma once
#include <filesystem>

namespace ladle {

/// Keeps a second game out of the data folder, where the two would write over each other's saves. The system takes it
/// away with the process, however that ends.
class DataFolderLock {
 public:
  /// Makes the folder where it is missing. Throws CannotStart when it cannot, or another game has it.
  explicit DataFolderLock(const std::filesystem::path& folder);
  ~DataFolderLock();
  DataFolderLock(const DataFolderLock&) = delete;
  DataFolderLock& operator=(const DataFolderLock&) = delete;

 private:
  int folder_;
};

}  // namespace ladle
