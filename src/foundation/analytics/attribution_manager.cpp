/*
 * Starts the attribution service once a push token is known, and sends it events and revenue.
 * Start looks for a stored token first and asks the messaging service only when there is none.
 * Both waits, for the token and for the player's answer, are tied to disposal_, so Dispose can end
 * them.
 */
#include "foundation/analytics/attribution_manager.hpp"

#include <cmath>

#include "engine/device/preferences.hpp"
#include "foundation/logging/logger.hpp"
#include "services/analytics/attribution_service.hpp"

namespace ladle::zeph::inline analytics {
namespace {

constexpr const char *UserIDKey = "zeph_user_id", *PushTokenKey = "PushToken";

}  // namespace

FIELDS(AttributionSettings, Environment, AppToken)

AttributionManager::AttributionManager(AttributionSettings settings, AttributionTokens tokens,
                                       AttributionService& service, MessagingService& messaging,
                                       Preferences& preferences, IZephLogger& logger)
    : settings_(std::move(settings)),
      tokens_(std::move(tokens)),
      service_(service),
      messaging_(messaging),
      preferences_(preferences),
      logger_(logger) {}

// Takes the id by value, because the coroutine still needs it after the caller has gone on.
Task<> AttributionManager::Start(std::string userId) {
  // A stored token skips the request altogether. If the request brings none, the service is not
  // started.
  if (preferences_.text(PushTokenKey).empty() && !co_await FetchPushToken()) co_return;
  using enum AttributionService::Environment;
  service_.addSessionParameter(UserIDKey, userId);
  service_.start({settings_.AppToken, settings_.Environment == "Production" ? Production : Sandbox, userId});
}

Task<bool> AttributionManager::FetchPushToken() {
  std::string token;
  try {
    token = co_await messaging_.registrationToken().endedBy(disposal_.token());
  } catch (const std::exception& failure) {
    logger_.I("Attribution waits for the next session: {0}", {failure.what()});
  }
  // A request that threw leaves the token empty too, so both cases end here with nothing stored.
  if (token.empty()) co_return false;
  preferences_.set(PushTokenKey, token);
  service_.setPushToken(token);
  co_return true;
}

void AttributionManager::SendAttributionEvent(const std::string& eventToken) {
  service_.track(eventToken, {});
}

void AttributionManager::SendAttributionRevenueEvent(float value, const std::string& currencyToken,
                                                     const std::string& transactionId) {
  // The float 4.99 widens to about 4.98999977; times 100 it rounds to 499, which gives 4.99 again.
  const double amount = std::nearbyint(double(value) * 100) / 100;  // half a cent goes to the even one
  service_.track(tokens_.inAppPurchase, AttributionService::Revenue{amount, currencyToken, transactionId});
}

Task<> AttributionManager::AskPlayer(std::function<void(int status)> callback) {
  // The callback is called without a check, so it must not be empty.
  callback(co_await service_.requestTrackingAuthorization().endedBy(disposal_.token()));
}

}  // namespace ladle::zeph::inline analytics
