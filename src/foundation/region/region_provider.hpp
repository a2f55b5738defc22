#pragma once
#include <functional>
#include <string>

#include "engine/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle::zeph::inline util {

/// Finds the player's country, as two letters such as "DE".
class ZephRegionProvider final : public Lifetime {
 public:
  /// The answer where nobody knows it.
  static constexpr const char* DefaultAddress = "Default";
  /// Milliseconds that Get() waits at most.
  static constexpr int TIMEOUT = 3000;

  INJECTED(ZephRegionProvider, (Geolocation & service, const Device& device, CrashReporter* crashes));

  /// Never fails, and never keeps silent: OnSuccess gets DefaultAddress when the service does not answer within two
  /// seconds, and when the token ends the question. In these cases it is called twice.
  Task<> GetAsync(std::function<void(const std::string&)> OnSuccess, CancelToken token = {});
  /// Stops the game until the answer is there. Throws when it can't be read.
  std::string Get();

 private:
  Geolocation& service_;
  const Device& device_;
  CrashReporter* crashes_;
};

}  // namespace ladle::zeph::inline util
