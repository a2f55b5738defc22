#pragma once
#include <chrono>
#include <string>

#include "kernel/json.hpp"

namespace ladle {

/// Whoever collects what players do. The game's events go through the IAnalyticsManager; what is true of the player
/// himself is set here.
class AnalyticsService {
 public:
  virtual ~AnalyticsService() = default;
  /// `parameters`: an object of texts and numbers.
  virtual void logEvent(std::string name, JsonNode parameters) = 0;
  virtual void setUserProperty(std::string name, std::string value) = 0;
  virtual void setUserId(std::string id) = 0;
  /// How long a player may be away before he begins a new session.
  virtual void setSessionTimeout(std::chrono::seconds timeout) = 0;
};

}  // namespace ladle
