/*
 * Declares one object that is both the attribution and the messaging service, so the two share a
 * device and a line: a failure set on line() for one is there for the other too.
 */
#pragma once
#include <filesystem>
#include <vector>

#include "kernel/injection/injected.hpp"
#include "services/analytics/attribution_service.hpp"
#include "services/line/outbox.hpp"

namespace ladle {

/// Stands in for both with a file of JSON lines. What is tracked before the start waits for it.
class LocalAttribution final : public Lifetime, public AttributionService, public MessagingService {
 public:
  INJECTED(LocalAttribution, (const Device& device, std::filesystem::path file));

  ServiceLine& line() { return outbox_->line(); }
  std::vector<JsonNode> posted() const { return outbox_->posted(); }

  void addSessionParameter(std::string name, std::string value) override { session_.set(name, std::move(value)); }
  // Kept as one more session parameter, under a fixed name.
  void setPushToken(std::string token) override { session_.set("pushToken", std::move(token)); }
  void start(Configuration configuration) override;
  void track(std::string eventToken, std::optional<Revenue> revenue) override;
  void track(AdRevenue revenue) override;
  Task<int> requestTrackingAuthorization() override;

  Task<std::string> registrationToken() override;

 private:
  void post(JsonNode record);

  const Device& device_;
  Owned<Outbox> outbox_;
  // An object from the outset, so that a start without parameters still records one.
  JsonNode session_ = JsonNode::object();
  // Filled only while isStarted_ is false; start() empties it.
  std::vector<JsonNode> early_;
  // Decides in post() where a record goes, and does not turn back to false.
  bool isStarted_ = false;
};

}  // namespace ladle
