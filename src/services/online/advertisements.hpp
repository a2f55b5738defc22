#pragma once
#include <functional>
#include <string>
#include <vector>

#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline advertisements {

/// The game's one way to show an advertisement. A reward is granted only when the show answers true:
///
///   if (co_await ads.ShowRewardedAd().endedBy(token)) Grant();
class IAdManager {
 public:
  virtual ~IAdManager() = default;

  // For a reward
  /// Whether the reward was earned. False at once where none is ready; then one is requested.
  virtual Task<bool> ShowRewardedAd() = 0;
  /// Called whenever IsRewardedReady() may have changed, and at once if one is ready.
  virtual Subscription RegisterForRewardedVideoReadyEvent(std::function<void()> callback) = 0;
  /// Requests one where none is.
  virtual bool IsRewardedReady() = 0;
  /// No more today.
  virtual bool IsMaxRewardedWatched() const = 0;

  // Between the screens
  /// None until OpenInterstitials().
  virtual void StopInterstitials() = 0;
  virtual void OpenInterstitials() = 0;
  /// Whether one has begun; does not wait for its end.
  virtual Task<bool> ShowInterstitialAd() = 0;
  /// The player is new: none at all in this session.
  virtual void FirstSession() = 0;
  virtual Subscription RegisterForInterstitialVideoReadyEvent(std::function<void()> callback) = 0;
  virtual bool IsInterstitialReady() const = 0;

  /// False only for the first who asks.
  virtual bool IsOpenedBefore() = 0;
};

/// Which advertisements the player gets, and how often. The settings can be read once DataIsReady().
class IAdDataGetter {
 public:
  virtual ~IAdDataGetter() = default;

  // Seconds without an interstitial: after one of either kind has closed, and after the session has begun
  virtual float MinTimeAfterRewardedVideo() const = 0;
  virtual float MinTimeAfterInterstitialVideo() const = 0;
  virtual float FirstInterstitialVideoWaitTime() const = 0;

  /// For the device's platform.
  virtual const std::vector<std::string>& InterstitialUnitIDs() const = 0;
  /// For the platform and the player's country.
  virtual const std::string& GetRewardedUnitID() const = 0;
  virtual bool DataIsReady() const = 0;

  // Those that were watched for a reward today
  virtual bool MaxRewardedVideoWatched() const = 0;
  virtual void SetRewardedVideoWatchedCount(int count) = 0;
  /// Called when that has changed the answer of MaxRewardedVideoWatched(), as a new day does.
  virtual Subscription RegisterToNewLimit(std::function<void()> callback) = 0;
  virtual void IncrementWatchedAdsCount() = 0;
  virtual Subscription RegisterToIncrement(std::function<void()> callback) = 0;
};

/// Keeps one advertisement of each kind loaded, and shows it.
class IAdMediationAdapter {
 public:
  using OnShown = std::function<void(bool isSuccessful)>;
  virtual ~IAdMediationAdapter() = default;

  virtual void RequestRewardedAd() = 0;
  /// Called once: whether the reward was earned.
  virtual void ShowRewardedAd(OnShown callback) = 0;
  virtual bool IsRewardedAdReady() const = 0;
  /// Called for each that is loaded, and at once if one is.
  virtual Subscription RegisterForRewardedVideoLoaded(std::function<void()> callback) = 0;

  virtual void RequestInterstitialAd() = 0;
  /// Called at once: whether one is being shown.
  virtual void ShowInterstitialAd(OnShown callback) = 0;
  virtual bool IsInterstitialAdReady() const = 0;
  virtual Subscription RegisterForInterstitialVideoLoaded(std::function<void()> callback) = 0;

  /// None between the screens any more; those for a reward stay.
  virtual void SetAdsDisabled(bool active) = 0;
};

}  // namespace ladle::zeph::inline advertisements
