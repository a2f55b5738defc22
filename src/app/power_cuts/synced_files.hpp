#pragma once
#include <atomic>
#include <cstdint>
#include <filesystem>

namespace ladle {

/// What the disk has for good of the files below one folder. All else is only in the system's cache, and lost when the
/// power is cut: what was added to a file since it was last forced to the disk, and all of one that never was. Names
/// and folders are kept in a journal, so those stay. It holds no pointers, for memory that processes share.
class SyncedFiles {
 public:
  /// All that lies there now.
  void noteAll(const std::filesystem::path& folder);
  void note(int openFile);
  void forget();

  /// Takes away from a copy of a folder what a power cut would have cost the folder. How many files lost something.
  int loseTheRest(const std::filesystem::path& folder, const std::filesystem::path& copy) const;

 private:
  struct File {
    std::atomic<std::uint64_t> key = 0;  // 0: none
    std::atomic<std::uint64_t> size = 0;
  };
  static constexpr std::size_t room = 1 << 15;

  void note(std::uint64_t key, std::uint64_t size);
  std::uint64_t sizeOf(std::uint64_t key) const;

  File files_[room];
};

/// From now on this process notes there what it forces to the disk; the whole of the folder when it forces all.
void noteSyncs(SyncedFiles& files, std::filesystem::path folder);

namespace detail {
/// For those who take the place of the system's own calls.
void noteSync(int openFile);
void noteSyncOfAll();
}  // namespace detail

}  // namespace ladle
