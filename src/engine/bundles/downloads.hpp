#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>

#include "kernel/task.hpp"

namespace ladle {

/// Brings files from outside to the device.
class Downloads {
 public:
  virtual ~Downloads() = default;

  /// Appends to the file whatever it still lacks of what lies at the address, and tells how many bytes it has. Throws
  /// when it breaks off; what has come stays, and the next call goes on from there. Where the disk refuses it, that is
  /// a std::system_error. What is larger than `most` bytes is refused.
  virtual Task<> fetch(std::string address, std::int64_t most, std::filesystem::path to,
                       std::function<void(std::int64_t)> received, CancelToken token) = 0;
};

}  // namespace ladle
