#pragma once
#include <filesystem>
#include <string>

#include "kernel/clock.hpp"
#include "kernel/injection/injected.hpp"
#include "services/analytics/analytics_service.hpp"
#include "services/line/outbox.hpp"

namespace ladle {

/// Stands in for it with a file of JSON lines, each with its "time":
///
///   {"event": "App_Started", "parameters": {"zeph_session_id": 788918400}}
///   {"property": "zephGroupFlags", "value": "402917"}
class LocalAnalytics final : public AnalyticsService {
 public:
  INJECTED(LocalAnalytics, (const Clock& clock, const Device& device, std::filesystem::path file));

  ServiceLine& line() { return outbox_->line(); }
  std::vector<JsonNode> posted() const { return outbox_->posted(); }

  void logEvent(std::string name, JsonNode parameters) override;
  void setUserProperty(std::string name, std::string value) override;
  void setUserId(std::string id) override;
  void setSessionTimeout(std::chrono::seconds timeout) override;

 private:
  void post(JsonNode record);

  const Clock& clock_;
  Owned<Outbox> outbox_;
};

}  // namespace ladle
