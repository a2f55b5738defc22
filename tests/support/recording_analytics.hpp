/*
 * Puts the real analytics manager on top of a service that records, so that a test reads what
 * comes out at the far end. An event that the manager lets through reaches logEvent(), which
 * stores its name and its values at the same index.
 */
#pragma once
#include <string>
#include <vector>

#include "foundation/analytics/analytics_adapter.hpp"
#include "foundation/analytics/analytics_manager.hpp"
#include "services/analytics/analytics_service.hpp"
#include "support/recording_logger.hpp"

namespace ladle {

/// A service that remembers what reaches it, and the real manager before it, initialized.
struct RecordingAnalytics final : AnalyticsService {
  explicit RecordingAnalytics(const Clock& clock) : manager(adapter, logger, clock) {
    manager.Initialize();
    // Drops the events that Initialize() itself may have sent; properties and userId are left as
    // they are.
    names.clear(), parameters.clear();
  }

  void logEvent(std::string name, JsonNode values) override {
    names.push_back(std::move(name));
    parameters.push_back(std::move(values));
  }
  void setUserProperty(std::string name, std::string value) override { properties.set(name, std::move(value)); }
  void setUserId(std::string id) override { userId = std::move(id); }
  void setSessionTimeout(std::chrono::seconds) override {}

  std::vector<std::string> names;  // of the events
  std::vector<JsonNode> parameters;
  JsonNode properties;
  std::string userId;
  // The manager is built from logger and adapter, so both stay declared before it.
  RecordingLogger logger;
  zeph::CloudAnalyticsAdapter adapter{*this};
  zeph::AnalyticsManager manager;
};

}  // namespace ladle
