/*
 * Turns tracking calls into named events and hands them to the service, each with its parameters
 * packed into one JSON object. Calls for ordinary events run through TrackCustomAnalyticsEvent,
 * which adds the stored level, and then through Log. The start event and the level-up event go to
 * Log directly, so the stored level is not added to them.
 */
#include "foundation/analytics/analytics_adapter.hpp"

#include "services/analytics/analytics_service.hpp"

namespace ladle::zeph::inline analytics {
namespace {

// Parameters carry their values as text, and the type decides whether the text becomes a number
// again. A Long of "12" is sent as 12, and a Long of "abc" as 0, because text that can't be read
// falls back to zero.
JsonNode ValueOf(const AnalyticsParameter& parameter) {
  if (parameter.Type() == ParameterType::Long) return fromText<std::int64_t>(parameter.Value()).value_or(0);
  if (parameter.Type() == ParameterType::Double) return fromText<double>(parameter.Value()).value_or(0);
  return parameter.Value();
}

}  // namespace

void CloudAnalyticsAdapter::InitializeAdapter(std::function<void()> onSuccess, std::function<void()>, int sessionId) {
  // Runs before the start event is logged, so whatever the callback sends, such as reports the
  // manager held back, reaches the service ahead of App_Started.
  if (onSuccess) onSuccess();
  service_.setSessionTimeout(std::chrono::minutes(5));
  Log("App_Started", {{"zeph_session_id", sessionId}});
}

void CloudAnalyticsAdapter::TrackCustomAnalyticsEvent(const std::string& name,
                                                      const std::vector<AnalyticsParameter>& parameters) {
  // The caller's list is const, so the level goes onto a copy.
  auto all = parameters;
  all.emplace_back("level", level_);
  Log(name, all);
}

void CloudAnalyticsAdapter::TrackSplashLoaded() {
  TrackCustomAnalyticsEvent("app_open", {});
}
void CloudAnalyticsAdapter::TrackSceneLoaded() {
  TrackCustomAnalyticsEvent("login", {});
}
void CloudAnalyticsAdapter::TrackTutorialBegin() {
  TrackCustomAnalyticsEvent("tutorial_begin", {});
}
void CloudAnalyticsAdapter::TrackTutorialComplete() {
  TrackCustomAnalyticsEvent("tutorial_complete", {});
}
void CloudAnalyticsAdapter::TrackLevelUp(int newLevel) {
  // Sends the level it is given and leaves level_ as it was; SetUserLevel changes that.
  Log("level_up", {{"level", newLevel}});
}
void CloudAnalyticsAdapter::TrackUIChange(const std::string& screenName) {
  TrackCustomAnalyticsEvent("screen_view", {{"screen_name", screenName}});
}
void CloudAnalyticsAdapter::TrackSelectContent(const std::string& contentType, const std::string& itemName) {
  TrackCustomAnalyticsEvent("select_content", {{"content_type", contentType}, {"item_id", itemName}});
}
void CloudAnalyticsAdapter::TrackEarnVirtualCurrency(const std::string& currencyName, const std::string& value) {
  TrackCustomAnalyticsEvent("earn_virtual_currency", {{"virtual_currency_name", currencyName}, {"value", value}});
}
void CloudAnalyticsAdapter::TrackSpendVirtualCurrency(const std::string& itemName, const std::string& currencyName,
                                                      const std::string& value) {
  TrackCustomAnalyticsEvent("spend_virtual_currency",
                            {{"item_name", itemName}, {"virtual_currency_name", currencyName}, {"value", value}});
}

void CloudAnalyticsAdapter::Log(const std::string& name, const std::vector<AnalyticsParameter>& parameters) {
  JsonNode values = JsonNode::object();
  for (auto& parameter : parameters) values.set(parameter.Name(), ValueOf(parameter));
  service_.logEvent(name, std::move(values));
}

}  // namespace ladle::zeph::inline analytics
