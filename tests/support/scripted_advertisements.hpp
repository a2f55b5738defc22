#pragma once
#include "kernel/waits.hpp"
#include "services/online/advertisements.hpp"

namespace ladle {

/// Advertisements that take a frame and end as the test says.
struct ScriptedAdvertisements final : Lifetime, zeph::IAdManager {
  bool isReady = true, isWatchedToTheEnd = true, isAtLimit = false;
  bool areInterstitialsStopped = false, isFirstSession = false, wasOpened = false;
  int rewarded = 0, interstitials = 0;  // how many were shown
  Event<> readinessChanged;

  Task<bool> ShowRewardedAd() override {
    if (!isReady) co_return false;
    ++rewarded;
    co_await nextFrame();
    readinessChanged();
    co_return isWatchedToTheEnd;
  }
  Subscription RegisterForRewardedVideoReadyEvent(std::function<void()> callback) override {
    auto listening = readinessChanged.add(std::move(callback));
    if (isReady) readinessChanged();
    return listening;
  }
  bool IsRewardedReady() override { return isReady; }
  bool IsMaxRewardedWatched() const override { return isAtLimit; }

  void StopInterstitials() override { areInterstitialsStopped = true; }
  void OpenInterstitials() override { areInterstitialsStopped = false; }
  Task<bool> ShowInterstitialAd() override {
    const bool isShown = isReady && !areInterstitialsStopped && !isFirstSession;
    interstitials += isShown;
    co_return isShown;
  }
  void FirstSession() override { isFirstSession = true; }
  Subscription RegisterForInterstitialVideoReadyEvent(std::function<void()>) override { return {}; }
  bool IsInterstitialReady() const override { return isReady; }
  bool IsOpenedBefore() override { return std::exchange(wasOpened, true); }
};

}  // namespace ladle
