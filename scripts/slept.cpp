// Preloaded into a program: its computer has slept, or been off, for as many seconds as the file $SLEPT holds. The
// calendar and the time since the computer was started show them; what measures the work of programs stood still.
#include <cstdlib>
#include <ctime>

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/syscall.h>
#include <unistd.h>

extern "C" int clock_gettime(clockid_t clock, timespec* now) noexcept {
  static const volatile long* const slept = static_cast<long*>(
      mmap(nullptr, sizeof(long), PROT_READ, MAP_SHARED, open(std::getenv("SLEPT"), O_RDONLY | O_CLOEXEC), 0));
  const long result = syscall(SYS_clock_gettime, clock, now);
  if (clock == CLOCK_REALTIME || clock == CLOCK_BOOTTIME) now->tv_sec += *slept;
  return int(result);
}
