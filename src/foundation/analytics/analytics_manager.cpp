/*
 * Collects events, completes them with world, balances and session, and passes them to the
 * adapter. Everything meant for the adapter is wrapped as a report and goes through Send, which
 * runs it at once or holds it in pending_ until OnAdapterReady empties the queue in order. World,
 * balances and session are written into an event when it is tracked, so a held event keeps the
 * values of its own moment.
 */
#include "foundation/analytics/analytics_manager.hpp"

#include "foundation/analytics/analytics_adapter.hpp"
#include "foundation/analytics/vocabulary.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/class.hpp"
#include "kernel/clock.hpp"
#include "kernel/utf8.hpp"

namespace ladle::zeph::inline analytics {

CLASS_SPACE("ZephPlugins.ZephAnalytics")

namespace {

// Expects a small e with no sign after it: "1.5e20" becomes "1.5E+20", and "250" stays as it is.
std::string WithPlainExponent(std::string number) {
  return replaceAll(std::move(number), "e", "E+");
}

/// The service counts in 16-bit units, of which rare characters take two.
std::string CutName(std::string name) {
  constexpr int longest = 39;
  std::size_t end = 0;
  for (int units = 0; end < name.size();) {
    // The end moves only after a whole character has fitted, so the cut never splits one. With 38
    // plain characters and then an emoji, the count would reach 40, so the name ends after the 38.
    std::size_t next = end;
    units += utf8::next(name, next) > 0xFFFF ? 2 : 1;
    if (units > longest) break;
    end = next;
  }
  name.resize(end);
  return name;
}

}  // namespace

AnalyticsManager::AnalyticsManager(IAnalyticsAdapter& adapter, IZephLogger& logger, const Clock& clock)
    : adapter_(adapter), logger_(logger), clock_(clock) {
  // Gives the session its number before Initialize can pass it on.
  ReinitializeAnalyticsManager();
}

void AnalyticsManager::ReinitializeAnalyticsManager() {
  using namespace std::chrono;
  // Midnight UTC on 2 January 2001 would give 86400. The count is narrowed to an int by
  // saturating, so a time too late for it gives the largest int and doesn't wrap round.
  sessionId_ = saturate<int>(duration_cast<seconds>(clock_.utc() - sys_days(January / 1 / 2001)).count());
}

void AnalyticsManager::SetUserLevel(int level) {
  // Queued like an event, so events held from before the change still go out with the earlier
  // level.
  Send([this, level] { adapter_.SetUserLevel(level); });
}
void AnalyticsManager::SetSoftCurrency(std::string balance) {
  // Kept at once and not queued, because events copy the balance while they are being built.
  softCurrency_ = WithPlainExponent(std::move(balance));
}
void AnalyticsManager::SetHardCurrency(std::string balance) {
  hardCurrency_ = WithPlainExponent(std::move(balance));
}

void AnalyticsManager::Initialize() {
  // Cleared first, so that only a failure reported during the call below leaves the manager
  // uninitialized. Callbacks that come later set the flags themselves.
  hasFailed_ = false;
  adapter_.InitializeAdapter([this] { OnAdapterReady(); }, [this] { OnAdapterFailed(); }, sessionId_);
  isInitialized_ = !hasFailed_;
}

void AnalyticsManager::OnAdapterReady() {
  logger_.I("Analytics System initialized successfully!");
  while (!pending_.empty()) {
    auto report = std::move(pending_.front());
    // Taken off the queue before it runs, so a report that throws is not repeated. On the first
    // start isInitialized_ is still false here, so anything a report sends joins the end of the
    // queue and is sent by this same loop.
    pending_.pop_front();
    report();
  }
  hasFailed_ = false;
  isInitialized_ = true;
}

void AnalyticsManager::OnAdapterFailed() {
  logger_.W("Analytics Adapter couldn't be initialized successfully!");
  // Held reports stay in pending_ and go out if a later attempt succeeds.
  hasFailed_ = true;
  isInitialized_ = false;
}

void AnalyticsManager::TrackCustomAnalyticsEvent(std::string eventName) {
  // The short forms send the name uncut and add no world, balance or session.
  Send(std::move(eventName), {});
}

void AnalyticsManager::TrackCustomAnalyticsEvent(std::string eventName, AnalyticsParameter parameter) {
  Send(std::move(eventName), {std::move(parameter)});
}

void AnalyticsManager::TrackCustomAnalyticsEvent(std::string eventName, WithCurrency withCurrency,
                                                 WithWorldId withWorldId, std::vector<AnalyticsParameter> parameters) {
  std::vector<AnalyticsParameter> all;
  if (withWorldId == WithWorldId::Yes) all.emplace_back(ParameterKey::WorldID, worldId_);
  if (withCurrency == WithCurrency::Yes) {
    all.emplace_back(ParameterKey::SC, softCurrency_);
    all.emplace_back(ParameterKey::HC, hardCurrency_);
  }
  // The caller's parameters come after the world and the balances, and the session closes the
  // list.
  for (auto& parameter : parameters) all.push_back(Rewritten(parameter));
  all.emplace_back("zeph_session_id", sessionId_);
  Send(CutName(std::move(eventName)), std::move(all));
}

AnalyticsParameter AnalyticsManager::Rewritten(const AnalyticsParameter& parameter) const {
  const std::string &name = parameter.Name(), &value = parameter.Value();
  // In world "w1" a prog_id of "12" becomes "w1_12", while a content of "12" becomes "12-w1".
  // Costs and amounts only get the plain exponent, and other parameters pass unchanged, type
  // included.
  if (name == ParameterKey::ProgressionID) return {name, worldId_ + "_" + value};
  if (name == ParameterKey::Content) return {name, value + "-" + worldId_};
  if (name == ParameterKey::Cost || name == ParameterKey::Amount) return {name, WithPlainExponent(value)};
  return parameter;
}

void AnalyticsManager::TrackSplashLoaded() {
  Send([this] { adapter_.TrackSplashLoaded(); });
}
void AnalyticsManager::TrackSceneLoaded() {
  Send([this] { adapter_.TrackSceneLoaded(); });
}
void AnalyticsManager::TrackTutorialBegin() {
  Send([this] { adapter_.TrackTutorialBegin(); });
}
void AnalyticsManager::TrackTutorialComplete() {
  Send([this] { adapter_.TrackTutorialComplete(); });
}
void AnalyticsManager::TrackLevelUp(int newLevel) {
  Send([=, this] { adapter_.TrackLevelUp(newLevel); });
}
void AnalyticsManager::TrackUIChange(std::string screenName) {
  // The text is copied into the report, since it may run long after this call has returned.
  Send([=, this] { adapter_.TrackUIChange(screenName); });
}
void AnalyticsManager::TrackSelectContent(std::string contentType, std::string itemName) {
  Send([=, this] { adapter_.TrackSelectContent(contentType, itemName); });
}
void AnalyticsManager::TrackEarnVirtualCurrency(std::string currencyName, std::string value) {
  Send([=, this] { adapter_.TrackEarnVirtualCurrency(currencyName, value); });
}
void AnalyticsManager::TrackSpendVirtualCurrency(std::string itemName, std::string currencyName, std::string value) {
  Send([=, this] { adapter_.TrackSpendVirtualCurrency(itemName, currencyName, value); });
}

void AnalyticsManager::Send(std::function<void()> report) {
  if (isInitialized_) return report();
  pending_.push_back(std::move(report));
}

void AnalyticsManager::Send(std::string eventName, std::vector<AnalyticsParameter> parameters) {
  Send([this, name = std::move(eventName), all = std::move(parameters)] {
    adapter_.TrackCustomAnalyticsEvent(name, all);
  });
}

}  // namespace ladle::zeph::inline analytics
