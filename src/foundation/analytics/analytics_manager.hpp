/*
 * Declares the manager that game code reports to, whether or not the adapter is ready. Calls made
 * early are stored as functions and replayed in order, so callers need not wait for Initialize.
 * The setters for world and balances shape the events tracked after them and leave earlier ones
 * alone.
 */
#pragma once
#include <deque>
#include <functional>
#include <string>

#include "foundation/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/online/analytics.hpp"

namespace ladle::zeph::inline analytics {

// A declaration is enough here, as the class only holds a reference.
class IAnalyticsAdapter;

class AnalyticsManager final : public IAnalyticsManager {
 public:
  // The three references must outlive the manager.
  INJECTED(AnalyticsManager, (IAnalyticsAdapter & adapter, IZephLogger& logger, const Clock& clock));

  // Events tracked after this carry the new session number; held ones keep theirs.
  void ReinitializeAnalyticsManager() override;
  void SetWorldIdentifier(std::string worldId) override { worldId_ = std::move(worldId); }
  void SetUserLevel(int level) override;
  void SetSoftCurrency(std::string balance) override;
  void SetHardCurrency(std::string balance) override;
  void Initialize() override;

  void TrackCustomAnalyticsEvent(std::string eventName) override;
  void TrackCustomAnalyticsEvent(std::string eventName, AnalyticsParameter parameter) override;
  // The only form that cuts the name, rewrites parameters and adds the session.
  void TrackCustomAnalyticsEvent(std::string eventName, WithCurrency withCurrency, WithWorldId withWorldId,
                                 std::vector<AnalyticsParameter> parameters) override;

  void TrackSplashLoaded() override;
  void TrackSceneLoaded() override;
  void TrackTutorialBegin() override;
  void TrackTutorialComplete() override;
  void TrackLevelUp(int newLevel) override;
  void TrackUIChange(std::string screenName) override;
  void TrackSelectContent(std::string contentType, std::string itemName) override;
  void TrackEarnVirtualCurrency(std::string currencyName, std::string value) override;
  void TrackSpendVirtualCurrency(std::string itemName, std::string currencyName, std::string value) override;

  bool IsInitialized() const override { return isInitialized_; }
  bool IsEnabled() const override { return isEnabled_; }
  void SetIsEnabled(bool isEnabled) override { isEnabled_ = isEnabled; }

 private:
  // Can run inside Initialize or after it, and repeatedly.
  void OnAdapterReady();
  void OnAdapterFailed();
  AnalyticsParameter Rewritten(const AnalyticsParameter& parameter) const;
  /// Now, or as soon as the adapter is ready.
  void Send(std::function<void()> report);
  void Send(std::string eventName, std::vector<AnalyticsParameter> parameters);

  IAnalyticsAdapter& adapter_;
  IZephLogger& logger_;
  const Clock& clock_;
  // The reports capture this, so they are only valid while the manager lives.
  std::deque<std::function<void()>> pending_;
  // Empty until set, and sent as empty text if an event asks for them earlier.
  std::string worldId_, softCurrency_, hardCurrency_;
  int sessionId_ = 0;  // when it began, in seconds since 2001
  // hasFailed_ carries a failure reported inside InitializeAdapter back to Initialize, which would
  // otherwise set isInitialized_ to true.
  bool isInitialized_ = false, isEnabled_ = false, hasFailed_ = false;
};

}  // namespace ladle::zeph::inline analytics
