#pragma once
#include <cstddef>

#include <malloc.h>
#include <sanitizer/allocator_interface.h>

namespace ladle {

inline std::size_t bytesInUse() {
#if __has_feature(address_sanitizer)
  return __sanitizer_get_current_allocated_bytes();
#else
  return mallinfo2().uordblks;
#endif
}

/// What may come and go while nothing leaks: the log's pool of lines, the paths of the people who are on their way.
/// Over fifty rounds, half a kilobyte lost in each is more.
constexpr std::size_t memoryNoise = 24'000;

}  // namespace ladle
