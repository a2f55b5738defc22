/*
 * Stands in for advertising and attribution, with public fields that a test sets beforehand or
 * reads afterwards. ScriptedAdvertisements replaces the manager that rules ask for an
 * advertisement, and its flags decide the outcome. IdleAdMediation replaces the two interfaces
 * behind that manager, and RecordingAttribution keeps sent tokens in their order.
 */
#pragma once
#include "kernel/waits.hpp"
#include "services/online/advertisements.hpp"
#include "services/online/attribution.hpp"

namespace ladle {

/// Advertisements that take a frame and end as the test says.
struct ScriptedAdvertisements final : Lifetime, zeph::IAdManager {
  // Setting isReady tells nobody; a test that wants listeners to hear of it calls
  // readinessChanged() as well.
  bool isReady = true, isWatchedToTheEnd = true, isAtLimit = false;
  bool areInterstitialsStopped = false, isFirstSession = false, wasOpened = false;
  int rewarded = 0, interstitials = 0;  // how many were shown
  Event<> readinessChanged;

  Task<bool> ShowRewardedAd() override {
    // Ends without a frame, a count or an event.
    if (!isReady) co_return false;
    ++rewarded;
    // The count has risen before this wait, so the advertisement already counts while it runs. The
    // result is read after it, so a test can still change isWatchedToTheEnd in between.
    co_await nextFrame();
    readinessChanged();
    co_return isWatchedToTheEnd;
  }
  Subscription RegisterForRewardedVideoReadyEvent(std::function<void()> callback) override {
    auto listening = readinessChanged.add(std::move(callback));
    // This fires the shared event, so listeners registered earlier are called again along with the
    // new one.
    if (isReady) readinessChanged();
    return listening;
  }
  bool IsRewardedReady() override { return isReady; }
  bool IsMaxRewardedWatched() const override { return isAtLimit; }

  void StopInterstitials() override { areInterstitialsStopped = true; }
  void OpenInterstitials() override { areInterstitialsStopped = false; }
  Task<bool> ShowInterstitialAd() override {
    // Unlike the rewarded kind, this waits for no frame. A refusal adds 0 to the count: ready but
    // stopped gives false, and interstitials stays as it was.
    const bool isShown = isReady && !areInterstitialsStopped && !isFirstSession;
    interstitials += isShown;
    co_return isShown;
  }
  // OpenInterstitials() does not undo this; interstitials stay off until the test clears the flag.
  void FirstSession() override { isFirstSession = true; }
  Subscription RegisterForInterstitialVideoReadyEvent(std::function<void()>) override { return {}; }
  bool IsInterstitialReady() const override { return isReady; }
  // Answers the old value and sets the new one: false at the first call, true from the second on.
  bool IsOpenedBefore() override { return std::exchange(wasOpened, true); }
};

/// What lies behind the manager, for rules that tell it something. It never has an advertisement.
struct IdleAdMediation final : zeph::IAdDataGetter, zeph::IAdMediationAdapter {
  bool areDisabled = false;
  int watchedToday = 0;
  Event<> watched;
  std::vector<std::string> units{"unit"};

  float MinTimeAfterRewardedVideo() const override { return 0; }
  float MinTimeAfterInterstitialVideo() const override { return 0; }
  float FirstInterstitialVideoWaitTime() const override { return 0; }
  const std::vector<std::string>& InterstitialUnitIDs() const override { return units; }
  const std::string& GetRewardedUnitID() const override { return units[0]; }
  bool DataIsReady() const override { return true; }
  bool MaxRewardedVideoWatched() const override { return false; }
  void SetRewardedVideoWatchedCount(int count) override { watchedToday = count; }
  Subscription RegisterToNewLimit(std::function<void()>) override { return {}; }
  // The count rises before the event, so a listener reads the new number.
  // SetRewardedVideoWatchedCount() changes it without an event.
  void IncrementWatchedAdsCount() override { ++watchedToday, watched(); }
  Subscription RegisterToIncrement(std::function<void()> callback) override { return watched.add(std::move(callback)); }

  void RequestRewardedAd() override {}
  // The callback runs before this returns, so a caller must be ready for its answer by then.
  void ShowRewardedAd(OnShown callback) override { callback(false); }
  bool IsRewardedAdReady() const override { return false; }
  Subscription RegisterForRewardedVideoLoaded(std::function<void()>) override { return {}; }
  void RequestInterstitialAd() override {}
  void ShowInterstitialAd(OnShown callback) override { callback(false); }
  bool IsInterstitialAdReady() const override { return false; }
  Subscription RegisterForInterstitialVideoLoaded(std::function<void()>) override { return {}; }
  void SetAdsDisabled(bool active) override { areDisabled = active; }
};

/// Remembers the tokens of what is sent.
struct RecordingAttribution final : zeph::IAttributionManager {
  zeph::AttributionTokens tokens{.upgrades19 = "upgrades19", .upgrades33 = "upgrades33"};
  std::vector<std::string> sent;

  const zeph::AttributionTokens& Tokens() const override { return tokens; }
  void StartAttribution(std::string) override {}
  void SendAttributionEvent(const std::string& token) override { sent.push_back(token); }
  // The arguments are dropped; what is kept is the purchase token, which the initializer above
  // leaves at its default.
  void SendAttributionRevenueEvent(float, const std::string&, const std::string&) override {
    sent.push_back(tokens.inAppPurchase);
  }
  void SendATTRequest(std::function<void(int)>) override {}
};

}  // namespace ladle
