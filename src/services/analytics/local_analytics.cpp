/*
 * Turns each call into one JSON record and hands it to the outbox. The public methods only shape
 * the record; post() is the single way out and adds the time. The user's id and the session
 * timeout have no shape of their own and travel as user properties.
 */
#include "services/analytics/local_analytics.hpp"

#include "kernel/text.hpp"

namespace ladle {

LocalAnalytics::LocalAnalytics(const Clock& clock, const Device& device, std::filesystem::path file)
    : clock_(clock), outbox_(makeOwned<Outbox>(std::move(file), device)) {}

void LocalAnalytics::logEvent(std::string name, JsonNode parameters) {
  JsonNode record;
  record.set("event", std::move(name));
  record.set("parameters", std::move(parameters));
  post(std::move(record));
}

void LocalAnalytics::setUserProperty(std::string name, std::string value) {
  JsonNode record;
  record.set("property", std::move(name));
  record.set("value", std::move(value));
  post(std::move(record));
}

void LocalAnalytics::setUserId(std::string id) {
  setUserProperty("user_id", std::move(id));
}

void LocalAnalytics::setSessionTimeout(std::chrono::seconds timeout) {
  // In whole seconds: half an hour becomes "1800".
  setUserProperty("session_timeout", toText(timeout.count()));
}

void LocalAnalytics::post(JsonNode record) {
  record.set("time", isoText(clock_.utc()));
  outbox_->post(record);
}

}  // namespace ladle
