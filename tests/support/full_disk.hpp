#pragma once
#include <csignal>

#include <sys/resource.h>

namespace ladle {

/// For as long as it lives, the system lets no file of this process grow beyond so many bytes.
class FullDiskAt {
 public:
  explicit FullDiskAt(rlim_t bytes) : handler_(std::signal(SIGXFSZ, SIG_IGN)) {
    getrlimit(RLIMIT_FSIZE, &usual_);
    const rlimit full{bytes, usual_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
  }
  ~FullDiskAt() {
    setrlimit(RLIMIT_FSIZE, &usual_);
    std::signal(SIGXFSZ, handler_);
  }
  FullDiskAt(const FullDiskAt&) = delete;
  FullDiskAt& operator=(const FullDiskAt&) = delete;

 private:
  void (*handler_)(int);
  rlimit usual_;
};

}  // namespace ladle
