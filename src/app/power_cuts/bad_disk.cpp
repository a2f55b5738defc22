#include "app/power_cuts/bad_disk.hpp"

#include <atomic>
#include <cerrno>
#include <cstdio>

#include <fcntl.h>
#include <sys/syscall.h>
#include <unistd.h>

#include "app/power_cuts/synced_files.hpp"

namespace {

std::atomic<int> oneIn = 0;
std::atomic<unsigned> calls = 0;

/// Spread evenly, but without any order.
bool isRefused() {
  const int most = oneIn;
  if (most == 0) return false;
  unsigned drawn = ++calls * 2654435761u;
  drawn ^= drawn >> 15;
  errno = drawn & 1 << 20 ? ENOSPC : EIO;
  return drawn % unsigned(most) == 0;
}

}  // namespace

void ladle::refuseOneIn(int calls) {
  oneIn = calls;
}

// In place of the system's own, also for the libraries.

extern "C" {

int rename(const char* from, const char* to) noexcept {
  return isRefused() ? -1 : int(syscall(SYS_renameat, AT_FDCWD, from, AT_FDCWD, to));
}

int fsync(int file) {
  if (isRefused() || syscall(SYS_fsync, file) != 0) return -1;
  ladle::detail::noteSync(file);
  return 0;
}

int fdatasync(int file) {
  if (isRefused() || syscall(SYS_fdatasync, file) != 0) return -1;
  ladle::detail::noteSync(file);
  return 0;
}

int syncfs(int file) noexcept {
  if (isRefused() || syscall(SYS_syncfs, file) != 0) return -1;
  ladle::detail::noteSyncOfAll();
  return 0;
}

/// A refused one has often written a part.
ssize_t write(int file, const void* data, size_t size) {
  if (!isRefused()) return syscall(SYS_write, file, data, size);
  const int reason = errno;
  syscall(SYS_write, file, data, size / 2);
  errno = reason;
  return -1;
}
}
