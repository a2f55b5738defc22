#pragma once
#include <functional>

#include "kernel/event.hpp"

namespace ladle::zeph::inline advertisements {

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
