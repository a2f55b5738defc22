#pragma once
#include <functional>
#include <new>

#include <sys/types.h>

namespace ladle {

void* sharedMemory(std::size_t size);
void freeSharedMemory(void* place, std::size_t size);

/// A process of ours whose power can be cut at any moment. Start it while there is only one thread.
class Victim {
 public:
  /// Does this there. A life should never end by itself.
  explicit Victim(const std::function<void()>& life);
  ~Victim() { cut(); }
  Victim(const Victim&) = delete;
  Victim& operator=(const Victim&) = delete;

  bool hasEnded();
  /// Seconds of the processor's time, so that a busy machine makes no difference.
  double work() const;
  void stop();
  void goOn();
  void cut();

 private:
  pid_t process_ = 0;  // none once it has ended
};

/// What a victim shares with us, and leaves behind. It holds no pointers.
template <class T>
class Shared {
 public:
  Shared() : value_(new(sharedMemory(sizeof(T))) T) {}
  ~Shared() { freeSharedMemory(value_, sizeof(T)); }
  Shared(const Shared&) = delete;
  Shared& operator=(const Shared&) = delete;

  T* operator->() const { return value_; }
  T& operator*() const { return *value_; }

 private:
  T* value_;
};

void sleepFor(double seconds);

}  // namespace ladle
