#pragma once
#include <mutex>
#include <string>
#include <vector>

#include "foundation/logging/error_watch.hpp"
#include "kernel/event.hpp"

namespace ladle {

/// Keeps the errors of the engine's console and of the game's log, from any thread, until somebody takes them.
class LoggedErrors final : public zeph::IErrorWatch {
 public:
  LoggedErrors();

  void OnError(std::string_view line) override;
  /// Each once, however often it came.
  std::vector<std::string> take();

 private:
  std::mutex mutex_;
  std::vector<std::string> lines_;
  Subscription console_;
};

}  // namespace ladle
