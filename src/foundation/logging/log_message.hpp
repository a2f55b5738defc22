#pragma once
#include <chrono>
#include <string>
#include <string_view>

#include "foundation/collections/pool.hpp"
#include "foundation/logging/logger.hpp"

namespace ladle::zeph::inline logging {

/// The text with the arguments in their places; as it was written where they do not fit.
std::string Filled(std::string_view text, const LogArguments& arguments);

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
