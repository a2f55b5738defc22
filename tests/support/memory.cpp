/*
 * Tells how many bytes the program holds, so that tests can compare two moments. Under the address
 * sanitizer its allocator is asked; otherwise the replaced new and delete keep a sum that all
 * threads share.
 */
#include "support/memory.hpp"

#include <atomic>
#include <cstdlib>
#include <new>
#include <string>

#include <malloc.h>
#include <sanitizer/allocator_interface.h>

void ladle::fillTheLogsPool(zeph::IZephLogger& logger) {
  for (int line = 0; line < 3000; ++line) logger.I(std::string(200, '.'));
}

#if __has_feature(address_sanitizer)

std::size_t ladle::bytesInUse() {
  return __sanitizer_get_current_allocated_bytes();
}

#else

// malloc's own figures include what it keeps for each thread's next call.
static std::atomic<std::size_t> inUse = 0;

std::size_t ladle::bytesInUse() {
  return inUse;
}

void* operator new(std::size_t size) {
  void* made = std::malloc(size);
  if (!made) throw std::bad_alloc();
  inUse += malloc_usable_size(made);
  return made;
}

void operator delete(void* gone) noexcept {
  // Measured before the block is freed, and in the same way as in new, so that each pair cancels
  // out. Null counts as 0.
  inUse -= malloc_usable_size(gone);
  std::free(gone);
}

void operator delete(void* gone, std::size_t) noexcept {
  operator delete(gone);
}

#endif
