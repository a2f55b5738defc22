/*
 * Records attribution calls as JSON in an outbox and makes up a messaging token for the device.
 * Both track() methods build a record and give it to post(), which holds it in early_ until
 * start() has run. Session parameters gather in session_ and are written with the start record.
 */
#include "services/analytics/local_attribution.hpp"

#include "engine/device/device.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle {

LocalAttribution::LocalAttribution(const Device& device, std::filesystem::path file)
    : device_(device), outbox_(makeOwned<Outbox>(std::move(file), device)) {}

void LocalAttribution::start(Configuration configuration) {
  isStarted_ = true;
  JsonNode record;
  record.set("start", configuration.environment == Environment::Production ? "Production" : "Sandbox");
  record.set("device", std::move(configuration.externalDeviceId));
  // The only place where session_ is read, so parameters must be set before the start to be in
  // this record.
  record.set("session", session_);
  post(std::move(record));
  // isStarted_ is already true, so post() sends these to the outbox instead of back into early_.
  // They follow the start record in the order they were tracked.
  for (JsonNode& early : std::exchange(early_, {})) post(std::move(early));
}

void LocalAttribution::track(std::string eventToken, std::optional<Revenue> revenue) {
  JsonNode record;
  record.set("event", std::move(eventToken));
  // Without revenue the three members are absent, not zero.
  if (revenue) {
    record.set("revenue", revenue->amount);
    record.set("currency", revenue->currency);
    record.set("transaction", revenue->transactionId);
  }
  post(std::move(record));
}

void LocalAttribution::track(AdRevenue revenue) {
  JsonNode record;
  record.set("source", revenue.source);
  record.set("revenue", revenue.amount);
  record.set("currency", revenue.currency);
  record.set("network", revenue.network);
  record.set("unit", revenue.unit);
  record.set("placement", revenue.placement);
  post(std::move(record));
}

Task<int> LocalAttribution::requestTrackingAuthorization() {
  constexpr int notDetermined = 0;  // this device has no such question
  co_await nextFrame();
  co_return notDetermined;
}

Task<std::string> LocalAttribution::registrationToken() {
  co_await cross(*this, line(), device_, "the messaging service");
  co_return "local-" + toText(hashName(device_.id()));
}

void LocalAttribution::post(JsonNode record) {
  if (isStarted_) return outbox_->post(record);
  early_.push_back(std::move(record));
}

}  // namespace ladle
