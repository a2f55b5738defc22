/*
 * Keeps a table of how many bytes of each file have been forced to the disk, and cuts a copy of
 * the folder down to that. The table is a fixed array of atomics, so in shared memory one process
 * can fill it and another read it. The detail functions do nothing until noteSyncs() has named a
 * table.
 */
#include "app/power_cuts/synced_files.hpp"

#include <algorithm>

#include <fcntl.h>
#include <sys/stat.h>

namespace ladle {
namespace {

SyncedFiles* noting = nullptr;
std::filesystem::path notedFolder;

struct Found {
  std::uint64_t key = 0, size = 0;
};

/// Names change, and the system gives an old number to a new file: so its birth belongs to the key.
Found look(int file, const char* path, int how) {
  struct statx found{};
  if (statx(file, path, how, STATX_INO | STATX_SIZE | STATX_BTIME, &found) != 0) return {};
  std::uint64_t key = found.stx_ino * 0x9E3779B97F4A7C15u;
  key = (key ^ std::uint64_t(found.stx_btime.tv_sec)) * 0x9E3779B97F4A7C15u;
  key = (key ^ found.stx_btime.tv_nsec) * 0x9E3779B97F4A7C15u;
  // The lowest bit is set because 0 stands for an empty place and for a file that could not be
  // looked at.
  return {key | 1, found.stx_size};
}

template <class Visit>
void visitFiles(const std::filesystem::path& folder, Visit visit) {
  std::error_code ignored;
  for (auto& entry : std::filesystem::recursive_directory_iterator(folder, ignored))
    if (entry.is_regular_file(ignored)) visit(entry.path(), look(AT_FDCWD, entry.path().c_str(), 0));
}

}  // namespace

void SyncedFiles::note(std::uint64_t key, std::uint64_t size) {
  for (std::size_t i = 0; i < room; ++i) {
    File& file = files_[(key + i) % room];
    if (file.key != 0 && file.key != key) continue;
    // The size goes in before the key, so whoever finds a new key also finds its size.
    file.size = size;
    file.key = key;
    return;
  }
}

std::uint64_t SyncedFiles::sizeOf(std::uint64_t key) const {
  for (std::size_t i = 0; i < room; ++i) {
    const File& file = files_[(key + i) % room];
    if (file.key == key) return file.size;
    // An empty place ends the search, as single entries are never taken out. A file that was never
    // noted gets 0 and so loses everything.
    if (file.key == 0) break;
  }
  return 0;
}

void SyncedFiles::note(int openFile) {
  if (const Found found = look(openFile, "", AT_EMPTY_PATH); found.key) note(found.key, found.size);
}

void SyncedFiles::noteAll(const std::filesystem::path& folder) {
  visitFiles(folder, [this](auto&, Found found) {
    if (found.key) note(found.key, found.size);
  });
}

void SyncedFiles::forget() {
  for (File& file : files_) file.key = 0;
}

int SyncedFiles::loseTheRest(const std::filesystem::path& folder, const std::filesystem::path& copy) const {
  int lost = 0;
  visitFiles(folder, [&](const std::filesystem::path& path, Found found) {
    const auto inside = path.lexically_relative(folder);
    if (*inside.begin() == "cloud") return;  // which only stands in for what lies elsewhere
    // Looked up by the original, since a copy is another file with another key. Of 900 bytes with
    // 600 noted, the copy keeps the first 600.
    const std::uint64_t left = sizeOf(found.key);
    const auto copied = copy / inside;
    std::error_code gone;
    if (left >= found.size || !std::filesystem::exists(copied, gone)) return;
    std::filesystem::resize_file(copied, left);
    ++lost;
  });
  return lost;
}

void noteSyncs(SyncedFiles& files, std::filesystem::path folder) {
  noting = &files;
  notedFolder = std::move(folder);
}

void detail::noteSync(int openFile) {
  if (noting) noting->note(openFile);
}

void detail::noteSyncOfAll() {
  if (noting) noting->noteAll(notedFolder);
}

}  // namespace ladle
