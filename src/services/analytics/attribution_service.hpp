#pragma once
#include <optional>
#include <string>

#include "kernel/task.hpp"

namespace ladle {

/// Whoever finds out which campaign brought a player, and what he is worth to it.
class AttributionService {
 public:
  enum class Environment { Sandbox, Production };
  struct Configuration {
    std::string appToken;
    Environment environment;
    std::string externalDeviceId;
  };
  struct Revenue {
    double amount;
    std::string currency, transactionId;
  };
  struct AdRevenue {
    std::string source;
    double amount;
    std::string currency, network, unit, placement;
  };

  virtual ~AttributionService() = default;
  virtual void addSessionParameter(std::string name, std::string value) = 0;
  virtual void setPushToken(std::string token) = 0;
  virtual void start(Configuration configuration) = 0;
  virtual void track(std::string eventToken, std::optional<Revenue> revenue) = 0;
  virtual void track(AdRevenue revenue) = 0;
  /// The system's own number for the player's answer.
  virtual Task<int> requestTrackingAuthorization() = 0;
};

/// Whoever sends messages to the device.
class MessagingService {
 public:
  virtual ~MessagingService() = default;
  /// By which it knows the device. Throws when it cannot be reached.
  virtual Task<std::string> registrationToken() = 0;
};

}  // namespace ladle
