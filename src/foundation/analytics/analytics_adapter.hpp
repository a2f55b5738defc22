/*
 * Separates the manager from the service that receives its events. The manager knows only the
 * interface, and the concrete adapter gives each call an event name and parameters. SetUserLevel
 * leaves a level behind that later events pick up, so the order of calls decides which level an
 * event reports.
 */
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"
#include "services/online/analytics.hpp"

namespace ladle::zeph::inline analytics {

/// Says the manager's events in the words of one service.
class IAnalyticsAdapter {
 public:
  // Lets an owner destroy an adapter through the interface.
  virtual ~IAnalyticsAdapter() = default;
  /// Either may be called at once or later, and more than once.
  virtual void InitializeAdapter(std::function<void()> onSuccess, std::function<void()> onFail, int sessionId) = 0;
  // Sends nothing by contract of the adapter below, which reports a new level through TrackLevelUp
  // instead.
  virtual void SetUserLevel(int level) = 0;
  virtual void TrackCustomAnalyticsEvent(const std::string& name,
                                         const std::vector<AnalyticsParameter>& parameters) = 0;

  virtual void TrackSplashLoaded() = 0;
  virtual void TrackSceneLoaded() = 0;
  virtual void TrackTutorialBegin() = 0;
  virtual void TrackTutorialComplete() = 0;
  virtual void TrackLevelUp(int newLevel) = 0;
  virtual void TrackUIChange(const std::string& screenName) = 0;
  // The item's name is sent under the key item_id.
  virtual void TrackSelectContent(const std::string& contentType, const std::string& itemName) = 0;
  virtual void TrackEarnVirtualCurrency(const std::string& currencyName, const std::string& value) = 0;
  virtual void TrackSpendVirtualCurrency(const std::string& itemName, const std::string& currencyName,
                                         const std::string& value) = 0;
};

/// For the AnalyticsService. Events end with the player's level.
class CloudAnalyticsAdapter : public IAnalyticsAdapter {
 public:
  // Keeps a reference, so the service must outlive the adapter.
  INJECTED(CloudAnalyticsAdapter, (AnalyticsService & service)) : service_(service) {}

  void InitializeAdapter(std::function<void()> onSuccess, std::function<void()> onFail, int sessionId) override;
  // Takes effect with the next event that goes through TrackCustomAnalyticsEvent; those already
  // logged keep the old level.
  void SetUserLevel(int level) override { level_ = level; }
  void TrackCustomAnalyticsEvent(const std::string& name, const std::vector<AnalyticsParameter>& parameters) override;

  void TrackSplashLoaded() override;
  void TrackSceneLoaded() override;
  void TrackTutorialBegin() override;
  void TrackTutorialComplete() override;
  void TrackLevelUp(int newLevel) override;
  void TrackUIChange(const std::string& screenName) override;
  void TrackSelectContent(const std::string& contentType, const std::string& itemName) override;
  void TrackEarnVirtualCurrency(const std::string& currencyName, const std::string& value) override;
  void TrackSpendVirtualCurrency(const std::string& itemName, const std::string& currencyName,
                                 const std::string& value) override;

 private:
  // The last step of every event here. It adds nothing of its own, so a caller that wants the
  // level must put it in.
  void Log(const std::string& name, const std::vector<AnalyticsParameter>& parameters);

  AnalyticsService& service_;
  // Events sent before the first SetUserLevel report level 0.
  int level_ = 0;
};

}  // namespace ladle::zeph::inline analytics
