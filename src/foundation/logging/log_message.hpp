#pragma once
#include <chrono>
#include <string>
#include <string_view>

#include "foundation/collections/pool.hpp"
#include "foundation/logging/logger.hpp"

namespace ladle::zeph::inline logging {

/// One entry on its way to the file.
class LogMessage final : public IPoolable {
 public:
  void Fill(std::string_view message, LogArguments arguments, LogType type);
  /// "20260131 14:05:09.123 | I | Session Started!". What does not fit its arguments stands as it was written.
  std::string ToString() const;

  void OnSpawn() override {}
  void OnDespawn() override;

 private:
  std::string message_;
  LogArguments arguments_;
  LogType type_ = LogType::DEBUG;
  std::chrono::system_clock::time_point date_;
};

}  // namespace ladle::zeph::inline logging
