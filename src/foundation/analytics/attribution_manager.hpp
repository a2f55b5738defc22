/*
 * Declares the settings and the manager that game code uses for attribution. The public calls that
 * have to wait start a private coroutine and return without handing back a task. What was learned
 * in one session, the push token, is kept in the preferences, so later sessions can start without
 * asking for it.
 */
#pragma once
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"
#include "services/online/attribution.hpp"

namespace ladle::zeph::inline analytics {

struct AttributionSettings {
  std::string Environment;  // "Production"; anything else means the sandbox
  std::string AppToken;
  DESCRIBED(AttributionSettings);
};

/// Starts the service only for a device whose messaging token is known; without one, the next session asks again.
class AttributionManager final : public Lifetime, public IAttributionManager, public IDisposable {
 public:
  INJECTED(AttributionManager, (AttributionSettings settings, AttributionTokens tokens, AttributionService& service,
                                MessagingService& messaging, Preferences& preferences, IZephLogger& logger));
  // Ends a pending token request or permission question through the shared cancel source.
  void Dispose() override { disposal_.cancel(); }

  const AttributionTokens& Tokens() const override { return tokens_; }
  // Returns before the service has started, and the caller isn't told if it never does.
  void StartAttribution(std::string userId) override { Start(std::move(userId)).forget(); }
  void SendAttributionEvent(const std::string& eventToken) override;
  // The value is rounded to hundredths before it is sent.
  void SendAttributionRevenueEvent(float value, const std::string& currencyToken,
                                   const std::string& transactionId) override;
  void SendATTRequest(std::function<void(int status)> callback) override { AskPlayer(std::move(callback)).forget(); }

 private:
  Task<> Start(std::string userId);
  // True only when a token arrived that was not empty; by then it has been stored and passed to
  // the service.
  Task<bool> FetchPushToken();
  Task<> AskPlayer(std::function<void(int status)> callback);

  AttributionSettings settings_;
  AttributionTokens tokens_;
  AttributionService& service_;
  MessagingService& messaging_;
  Preferences& preferences_;
  IZephLogger& logger_;
  CancelSource disposal_;
};

}  // namespace ladle::zeph::inline analytics
