#pragma once
#include <functional>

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

/// What the advertisements that the player watches for a reward are told and tell.
class IAdDataGetter {
 public:
  virtual ~IAdDataGetter() = default;
  /// How many he has watched today.
  virtual void SetRewardedVideoWatchedCount(int count) = 0;
  /// Called for each that he has watched to its end.
  virtual Subscription RegisterToIncrement(std::function<void()> callback) = 0;
};

/// Shows advertisements.
class IAdMediationAdapter {
 public:
  virtual ~IAdMediationAdapter() = default;
  /// None between the screens any more; those for a reward stay.
  virtual void SetAdsDisabled(bool active) = 0;
};

/// Stands in for both: there are none, unless somebody says that one was watched.
class LocalAdvertisements final : public IAdDataGetter, public IAdMediationAdapter {
 public:
  bool areDisabled() const { return areDisabled_; }
  void SetAdsDisabled(bool active) override { areDisabled_ = active; }

  int watchedToday() const { return watchedToday_; }
  void watch() { watched_(); }

  void SetRewardedVideoWatchedCount(int count) override { watchedToday_ = count; }
  Subscription RegisterToIncrement(std::function<void()> callback) override {
    return watched_.add(std::move(callback));
  }

 private:
  bool areDisabled_ = false;
  int watchedToday_ = 0;
  Event<> watched_;
};

}  // namespace ladle::zeph::inline advertisements
